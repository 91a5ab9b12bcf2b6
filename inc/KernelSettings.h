// The library-wide settings, each a get and set pair over one value. They may be read and changed from the load of the
// library on; what a new document, view or display copies reaches only those made afterwards.
#pragma once
#include <vector>

#include "platform/text.h"

class CWnd;
class KyDocBase;
class KyDrawBackGroundBase;

namespace Ky {
enum RunStatus : int { kRunStatusNormal = 1 };
}

// One row a setting: S(type, getter, setter, value at the start). Whoever needs all of them repeats the table.
#define KY_SETTINGS(S)                                                            \
    S(KyDocBase*, ActiveDoc, SetActiveDoc, nullptr)                               \
    S(COLORREF, GetDefBkColor, SetDefBkColor, 0)                                  \
    S(int, CursorRectWidth, SetCursorRectWidth, 6)                                \
    S(int, CursorCrossLong, SetCursorCrossLong, 30)                               \
    S(CString, GetShxFileDir, SetShxFileDir, L"Shx")                              \
    S(bool, GetIsUseTmpMessageCycle, SetIsUseTmpMessageCycle, true)               \
    S(bool, GetIsHighQualityDraw, SetIsHighQualityDraw, false)                    \
    S(bool, GetIsUseBlackAndWhitePrint, SetIsUseBlackAndWhitePrint, true)         \
    S(double, GetPrintLineWidthXs, SetPrintLineWidthXs, 1.0)                      \
    S(HICON, GetDefaultCursor, SetDefaultCursor, nullptr)                         \
    S(bool, IsDisplaySmallObject, SetIsDisplaySmallObject, true)                  \
    S(bool, IsDrawCoord, SetDrawCoord, true)                                      \
    S(bool, IsDrawOriginPoint, SetIsDrawOriginPoint, true)                        \
    S(bool, IsReverseDrawXY, SetIsReverseDrawXY, false)                           \
    S(bool, IsAutoActive, SetAutoActive, true)                                    \
    S(bool, IsEnableDrawOrder, SetEnableDrawOrder, true)                          \
    S(bool, IsSpecialDrawTTT, SetIsSpecialDrawTTT, true)                          \
    S(bool, GetIsEableUserFastDrawRect, SetIsEableUserFastDrawRect, true)         \
    S(KyDrawBackGroundBase*, GetDrawBackGrondCall, SetDrawBackGrondCall, nullptr) \
    S(CString, GetSearchPath, SetSearchPath, L"")                                 \
    S(int, SystemCodePage, SetSystemCodePage, 936)                                \
    S(bool, IsShowWidth, SetShowWidth, false)                                     \
    S(double, ShowWidthScale, SetShowWidthScale, 0.1)                             \
    S(bool, IsEnablePermanentGrid, SetEnablePermanentGrid, false)                 \
    S(bool, IsEnablePermanentTrySeh, SetEnablePermanentTrySeh, true)              \
    S(Ky::RunStatus, GetRunStatus, SetRunStatus, Ky::kRunStatusNormal)            \
    S(unsigned, GetSelectColor, SetSelectColor, 0)

namespace Ky {
#define KY_SETTING_FUNCTIONS(type, getter, setter, start) \
    type getter();                                        \
    void setter(type const& value);
KY_SETTINGS(KY_SETTING_FUNCTIONS)
#undef KY_SETTING_FUNCTIONS

CWnd* GetMainWnd();  // the thread's own main window while none is set
void SetMainWnd(CWnd* window);
COLORREF GetBkGradientColor(int& mode);
void SetBkGradientColor(COLORREF colour, int mode);
int GripRectWdith();  // 1.7 times the pick box
double GetArcDisplayDensity();
void SetArcDisplayDensity(double density);                  // never below 0
void SetTwinkeColor(const std::vector<COLORREF>& colours);  // fewer than two change nothing
}  // namespace Ky
