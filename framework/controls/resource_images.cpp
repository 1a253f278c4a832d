#include "framework/controls/resource_images.h"

#include <QImage>

#include "framework/foundation/library_slots.h"
#include "framework/foundation/thread_session.h"
#include "platform/controls/image_list.h"

TZelvarResourceObj& ZelvarResourceObj() {
    static TZelvarResourceObj images;
    return images;
}

TZelvarResourceObj::~TZelvarResourceObj() {
    if (library_) UnloadOutsideLibrary(library_);
}

LibraryHandle TZelvarResourceObj::ResourceHandle() {
    if (!library_ && ThreadSession) library_ = LoadDll(CommonLibraryPath(u"ZelGrpRc.DLL"_s));
    return library_;
}

TBitmap TZelvarResourceObj::Image(const QString& name, int size) {
    const auto draw = FindExport<QImage(QString, int)>(ResourceHandle(), "Image");
    if (!draw) return {};
    const QImage image = draw(name, size);
    return TBitmap(image.isNull() ? draw(name + u"256"_s, size) : image);
}

void TZelvarResourceObj::GetPNGImage(TBitmap& image, const QString& name, int size) {
    if (const TBitmap found = Image(name, size); !found.Empty()) image = found;
}

bool TZelvarResourceObj::GetImageList(TImageList& images, const QString& name, int index) {
    const TBitmap strip = Image(name, images.Height);
    if (strip.Empty()) return false;
    int at = index < 0 ? images.Count() : std::min(index, images.Count());
    for (int left = 0; left + images.Width <= strip.Width(); left += images.Width)
        images.Insert(at++, TBitmap(strip.Image().copy(left, 0, images.Width, strip.Height())));
    return true;
}
