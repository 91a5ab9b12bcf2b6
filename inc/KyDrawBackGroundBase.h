// The host's painter of a picture under the drawing, set once for the library with Ky::SetDrawBackGrondCall.
#pragma once
class KyBmpDC;
class KyDocBase;

class KyDrawBackGroundBase {
public:
    virtual ~KyDrawBackGroundBase() = default;
    // Called when the document's current display draws its units anew, with a picture as large as the view, black at
    // first. With a keep of 1 it takes the background's place; unless the painter sets that, the picture is dropped.
    virtual void DrawBackGround(KyDocBase* document, KyBmpDC* picture, int& keep) = 0;
};
