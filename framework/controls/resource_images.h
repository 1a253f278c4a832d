#pragma once

#include "platform/controls/bitmap.h"
#include "platform/libraries/outside_libraries.h"

class TImageList;

// The small images of the suite, by the names under which its resource library keeps them: glyphs of buttons
// ("PNGOK_16"), bitmaps and icons of windows. Whoever asks for one that is not there shows himself without it.
class TZelvarResourceObj {
public:
    ~TZelvarResourceObj();

    // Edge lengths in pixels; the images are drawn anew for each.
    static constexpr int Small = 16;
    static constexpr int Large = 32;

    TBitmap GetBitMap(const QString& name, int size = Small) { return Image(name, size); }
    TBitmap GetIcon(const QString& name, int size = Large) { return Image(name, size); }
    // Leaves the image as it is when there is none of that name.
    void GetPNGImage(TBitmap& image, const QString& name, int size = Small);
    // Adds the images of a strip, at the end for -1. False when there is no such strip.
    bool GetImageList(TImageList& images, const QString& name, int index);

    // The resource library, loaded by the first thread that has a session; 0 without it.
    LibraryHandle ResourceHandle();

private:
    TBitmap Image(const QString& name, int size);

    LibraryHandle library_ = 0;
};

// The one that all share. For the window thread.
TZelvarResourceObj& ZelvarResourceObj();
