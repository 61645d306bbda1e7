// How new features are announced and explained; tutorial/new_guide_manager.h says when.
#pragma once

#include <memory>

#include "core/value.h"
#include "engine/widgets/widget.h"
#include "foundation/screens/basic_layer.h"

// Names a feature that has opened, or shows a thing that the user has for the first time. Its button leads to
// the town.
class GuidePopup : public cUIBaseLayer {
public:
    explicit GuidePopup(int guide, const Value& parameter = {});
};

// Explains the guide whose turn it is. The page grows out of its upper left corner, and shrinks back into it
// when it has been read; the next guide's popup follows.
class GuidePage : public cUIBaseLayer {
public:
    explicit GuidePage(int guide);

private:
    void close();

    const std::shared_ptr<Widget> content;
    Widget &image, &button;
};

// That page by itself, centred on the screen; its "Button_OK" does nothing yet.
std::shared_ptr<Widget> novicePage(int guide);
