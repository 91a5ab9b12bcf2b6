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

// One row a setting: S(type, getter, setter, value at the start). Whoever needs all of them repeats the table. Sizes
// are pixels; a COLORREF is 0xBBGGRR.
#define KY_SETTINGS(S)                                                                                               \
    /* Copied by what is made later: documents, views and displays have their own. */                                \
    S(COLORREF, GetDefBkColor, SetDefBkColor, 0)               /* of a view */                                       \
    S(bool, GetIsHighQualityDraw, SetIsHighQualityDraw, false) /* smoothed */                                        \
    S(bool, IsShowWidth, SetShowWidth, false)                  /* lines are as wide as their weight */               \
    S(double, ShowWidthScale, SetShowWidthScale, 0.1)          /* pixels for a weight of 1 */                        \
    S(int, CursorRectWidth, SetCursorRectWidth, 6)             /* the side of the pick box */                        \
    S(int, CursorCrossLong, SetCursorCrossLong, 30)            /* an arm of the cross; 0: through the whole view */  \
    S(HICON, GetDefaultCursor, SetDefaultCursor, nullptr)      /* null: the library draws a cross and a pick box */  \
    S(bool, IsDrawCoord, SetDrawCoord, true)                   /* the axes */                                        \
    S(bool, IsDrawOriginPoint, SetIsDrawOriginPoint, true)                                                           \
    S(bool, IsReverseDrawXY, SetIsReverseDrawXY, false)                                                              \
    S(bool, IsAutoActive, SetAutoActive, true) /* a mouse move over the view takes the keyboard focus */             \
    /* Hold for all, at once. What is painted changes once its display is marked. */                                 \
    S(KyDocBase*, ActiveDoc, SetActiveDoc, nullptr)              /* its view serves where a display is null */       \
    S(unsigned, GetSelectColor, SetSelectColor, 0)               /* of highlights, 0xRRGGBB; 0: their own colours */ \
    S(bool, IsDisplaySmallObject, SetIsDisplaySmallObject, true) /* what is smaller than a pixel is a dot */         \
    S(bool, IsEnableDrawOrder, SetEnableDrawOrder, true)         /* else units are drawn as the index finds them */  \
    S(bool, IsSpecialDrawTTT, SetIsSpecialDrawTTT, true) /* smoothed text by the system's fonts, not its outlines */ \
    S(bool, GetIsEableUserFastDrawRect, SetIsEableUserFastDrawRect, true) /* a pan draws only what it uncovers */    \
    S(KyDrawBackGroundBase*, GetDrawBackGrondCall, SetDrawBackGrondCall, nullptr)                                    \
    S(CString, GetShxFileDir, SetShxFileDir, L"Shx") /* of all stroke fonts; a relative one lies by the library */   \
    S(int, SystemCodePage, SetSystemCodePage, 936)   /* for measuring texts that name none */                        \
    S(bool, GetIsUseBlackAndWhitePrint, SetIsUseBlackAndWhitePrint, true) /* lines, texts and fills print black */   \
    S(double, GetPrintLineWidthXs, SetPrintLineWidthXs, 1.0)              /* a factor on printed widths */           \
    S(bool, IsEnablePermanentTrySeh, SetEnablePermanentTrySeh, true)      /* faults in handlers leave crash files */ \
    /* The host's notes: the library never reads them. */                                                            \
    S(bool, GetIsUseTmpMessageCycle, SetIsUseTmpMessageCycle, true)                                                  \
    S(CString, GetSearchPath, SetSearchPath, L"")                                                                    \
    S(bool, IsEnablePermanentGrid, SetEnablePermanentGrid, false)                                                    \
    S(Ky::RunStatus, GetRunStatus, SetRunStatus, Ky::kRunStatusNormal)

namespace Ky {
#define KY_SETTING_FUNCTIONS(type, getter, setter, start) \
    type getter();                                        \
    void setter(type const& value);
KY_SETTINGS(KY_SETTING_FUNCTIONS)
#undef KY_SETTING_FUNCTIONS

CWnd* GetMainWnd();  // the thread's own main window while none is set
void SetMainWnd(CWnd* window);
// The background runs into this colour, from the lower edge up; a mode of 0 leaves it plain. Copied, as above.
COLORREF GetBkGradientColor(int& mode);
void SetBkGradientColor(COLORREF colour, int mode);
int GripRectWdith();  // 1.7 times the pick box
double GetArcDisplayDensity();
void SetArcDisplayDensity(double density);  // curves get as many chords as if their radius were this much larger
// The colours that blinking units take in turn. A list of fewer than two is ignored.
void SetTwinkeColor(const std::vector<COLORREF>& colours);
}  // namespace Ky
