#pragma once

#include "platform/controls/bitmap.h"
#include "platform/libraries/outside_libraries.h"

class TImageList;

// The suite's small images, by their names in the resource library: button images ("PNGOK_16"), bitmaps and window
// icons. A missing image is no error.
class TZelvarResourceObj {
public:
    ~TZelvarResourceObj();

    // Image sizes in pixels. Each image is drawn separately for each size.
    static constexpr int Small = 16;
    static constexpr int Large = 32;

    TBitmap GetBitMap(const QString& name, int size = Small) { return Image(name, size); }
    TBitmap GetIcon(const QString& name, int size = Large) { return Image(name, size); }
    // Leaves `image` unchanged if there is no image of that name.
    void GetPNGImage(TBitmap& image, const QString& name, int size = Small);
    // Inserts the images of a strip at `index`, or at the end for -1. Returns false if there is no such strip.
    bool GetImageList(TImageList& images, const QString& name, int index);

    // Returns the resource library, or 0 if it is not available. It is loaded on the first call in a thread with a
    // session.
    LibraryHandle ResourceHandle();

private:
    TBitmap Image(const QString& name, int size);

    LibraryHandle library_ = 0;
};

// The shared instance, only for the window thread.
TZelvarResourceObj& ZelvarResourceObj();
