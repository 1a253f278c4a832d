#pragma once

#include "platform/components/component.h"
#include "platform/controls/bitmap.h"

// Small pictures of one size. Menus, buttons and lists refer to them by index.
class TImageList : public TComponent {
    Q_OBJECT
    Q_PROPERTY(int Width MEMBER Width)
    Q_PROPERTY(int Height MEMBER Height)

public:
    explicit TImageList(TComponent* owner = nullptr) : TComponent(owner) {}

    int Width = 16;
    int Height = 16;

    int Count() const { return int(images_.size()); }
    const TBitmap* Image(int index) const;  // null if there is no such index
    int Add(const TBitmap& image);
    void Insert(int index, const TBitmap& image);
    void Clear() { images_.clear(); }

private:
    std::vector<TBitmap> images_;
};
