/*
 * Checks how ordinary and highlighted units share one window, and what becomes of a layer's buffer
 * when it is dropped or its units go. Changes are made to the units or buffers first, and the
 * pixels are read after the next paint.
 */
#include <gmock/gmock.h>

#include "inc/KyCursorDrawManager.h"
#include "inc/KyDisplayDC.h"
#include "inc/SpaceDataForGet.h"
#include "kykernel/display/KyDisplayBufferControl.h"
#include "tests/display/View.h"

namespace {
constexpr DWORD red = 0xFF0000, green = 0x00FF00;

TEST(Layers, ShowTheUnitsUnderTheHighlightedOnes) {
    View view;
    view.addLine(5, 10, 30, 10, red);
    SpaceData::stuGraphUnit* const marked = view.addLine(10, 5, 10, 20, green);
    view.paint();
    EXPECT_EQ(view.pixel(5, 10), red);
    EXPECT_EQ(view.pixel(30, 10), red);
    EXPECT_EQ(view.pixel(31, 10), 0u);
    EXPECT_EQ(view.pixel(10, 15), green);

    KyDisplay::SetEntityDisplayDataVirtualFalg(marked, true);
    view.paint();
    std::string column;
    // Sixteen rows in dashes of two. Row 10 falls on a dash, so green covers the red line there.
    for (int y = 5; y <= 20; ++y) column += view.pixel(10, y) == green ? '#' : '.';
    EXPECT_EQ(column, "##..##..##..##..");

    EXPECT_FALSE(KyDisplay::RemoveSpaceData(99, view.display));
    // Entity 2 is the marked line, and nothing has the number 99.
    EXPECT_TRUE(KyDisplay::RemoveSpaceData(2, view.display));
    view.paint();
    EXPECT_EQ(view.pixel(10, 15), 0u);
    EXPECT_TRUE(KyDisplay::ReSetSpaceData(view.display));
    view.paint();
    EXPECT_EQ(picture::painted(view.window()), 0);
}
// Makes the inherited accessor callable from the tests.
struct Open : KyDisplay {
    using KyDisplay::TraitsDisplayBufferControl;
};

TEST(Layers, FindTheHighlightedUnitsAgain) {
    View view;
    SpaceData::stuGraphUnit* const marked = view.addLine(5, 10, 30, 10, red);
    KyDisplay::SetEntityDisplayDataVirtualFalg(marked, true);
    view.paint();
    KyDisplayBufferControl& layers = *Open::TraitsDisplayBufferControl(view.display);
    // The unit itself is unchanged, so the paint has to find it again to fill the new buffer.
    layers.InvalidateBuffer(kVirtualLayer);
    view.paint();
    EXPECT_EQ(view.pixel(5, 10), red);
    EXPECT_EQ(layers.GetBuffer(3, false, view.display, nullptr), layers.GetBuffer(2, false, view.display, nullptr));

    KyDisplay::RemoveSpaceData(marked, view.display);
    layers.InvalidateBuffer(kVirtualLayer);
    // Without highlighted units the layer gets no buffer at all.
    EXPECT_EQ(layers.GetBuffer(kVirtualLayer, false, view.display, nullptr), nullptr);
    view.paint();
    EXPECT_EQ(picture::painted(view.window()), 0);
}
}  // namespace
