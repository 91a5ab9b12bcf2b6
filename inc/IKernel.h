// The services that only the host can give: it hands an object of this class to Ky::InitKernel, or of a class derived
// from it that overrides what the host has to do with. The answers here are those of a host without downloads,
// controls, cursors and languages of its own.
#pragma once
#include "inc/SpaceData.h"
#include "platform/window.h"

class CDC;
class KyDocBase;

class IKernel {
public:
    // Draws the content of a viewport on a printing device. (left, bottom, right, top): the visible part in device
    // pixels, counted upward from the device's lower edge. The document points are those of its top left and its bottom
    // right corner. The context is clipped to the visible part.
    virtual void DrawViewPort(const SpaceData::stuViewPortPropery* viewPort, CDC* dc, double left, double bottom,
                              double right, double top, double topLeftX, double topLeftY, double bottomRightX,
                              double bottomRightY, double lineWidth, double lineWidthFactor) {}
    virtual int DownLoad(CString address, CString& localPath) { return 0; }
    virtual int FreeOcx(KyDocBase* document) { return 0; }
    virtual HICON GetCursor(KyDocBase* document) { return LoadStandardCursor(IDC_ARROW); }
    virtual void SetCursor(KyDocBase* document, HICON cursor) {}
    virtual void SetCursor(KyDocBase* document, int cursor) {}
    virtual void ClearCurrentSelect(KyDocBase* document) {}
    // The text of the user interface for a key, in the host's language.
    virtual const wchar_t* GetLanguageString(const char* key, const wchar_t* defaultText) { return defaultText; }
    virtual CString GetLanguageKey() { return {}; }
    virtual ~IKernel() = default;
};
