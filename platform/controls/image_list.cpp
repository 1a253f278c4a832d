/*
 * Stores copies of pictures and fits them to Width and Height on insertion, so a later change of
 * size leaves them as they are.
 */
#include "platform/controls/image_list.h"

#include <QImage>

#include "platform/runtime/exceptions.h"

namespace {
const ClassRegistration<TImageList> registration;
}

const TBitmap* TImageList::Image(int index) const {
    // Points into the vector, so inserting or clearing can invalidate it.
    return index >= 0 && index < Count() ? &images_[size_t(index)] : nullptr;
}

int TImageList::Add(const TBitmap& image) {
    Insert(Count(), image);
    return Count() - 1;
}

void TImageList::Insert(int index, const TBitmap& image) {
    if (index < 0 || index > Count()) throw EListError(u"List index out of bounds (%1)"_s.arg(index));
    const bool fits = image.Empty() || (image.Width() == Width && image.Height() == Height);
    // In a 16x16 list, a 32x16 picture becomes 16x8.
    images_.insert(
        images_.begin() + index,
        fits ? image : TBitmap(image.Image().scaled(Width, Height, Qt::KeepAspectRatio, Qt::SmoothTransformation)));
}

#include "moc_image_list.cpp"
