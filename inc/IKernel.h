// The services that only the host can give. It derives one class from this and hands the object to Ky::InitKernel.
#pragma once
#include "inc/SpaceData.h"
#include "platform/text.h"

class CDC;
class KyDocBase;

class IKernel {
public:
    // Draws the content of a viewport on a printing device. (left, bottom, right, top): the visible part in device
    // pixels, counted upward from the device's lower edge. The document points are those of its top left and its bottom
    // right corner. The context is clipped to the visible part.
    virtual void DrawViewPort(const SpaceData::stuViewPortPropery* viewPort, CDC* dc, double left, double bottom,
                              double right, double top, double topLeftX, double topLeftY, double bottomRightX,
                              double bottomRightY, double lineWidth, double lineWidthFactor) = 0;
    virtual int DownLoad(CString address, CString& localPath) = 0;
    virtual int FreeOcx(KyDocBase* document) = 0;
    virtual HICON GetCursor(KyDocBase* document) = 0;
    virtual void SetCursor(KyDocBase* document, HICON cursor) = 0;
    virtual void SetCursor(KyDocBase* document, int cursor) = 0;
    virtual void ClearCurrentSelect(KyDocBase* document) = 0;
    // The text of the user interface for a key, in the host's language.
    virtual const wchar_t* GetLanguageString(const char* key, const wchar_t* defaultText) = 0;
    virtual CString GetLanguageKey() = 0;
    virtual ~IKernel() = default;
};
