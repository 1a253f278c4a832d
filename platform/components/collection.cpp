/*
 * Keeps a list of owned items and reports changes to it. An item takes itself out of the list in
 * its destructor, so it can be deleted directly, and the loops that delete the last item come to
 * an end. Changes pass through TCollection::Changed, which calls Update only while no update block
 * is open.
 */
#include "platform/components/collection.h"

#include <algorithm>

#include "platform/runtime/exceptions.h"

TCollectionItem::~TCollectionItem() {
    if (!collection_) return;
    std::erase(collection_->items_, this);
    collection_->Changed(nullptr);
}

int TCollectionItem::Index() const {
    if (!collection_) return -1;
    const auto& items = collection_->items_;
    return int(std::find(items.begin(), items.end(), this) - items.begin());
}

void TCollectionItem::Changed() {
    if (collection_) collection_->Changed(this);
}

TCollection::~TCollection() {
    ++updates_;  // prevents updates, since the object that shows the collection is being destroyed, too
    while (!items_.empty()) delete items_.back();
}

TCollectionItem* TCollection::Item(int index) const {
    if (index < 0 || index >= Count()) throw EListError(u"List index out of bounds (%1)"_s.arg(index));
    return items_[size_t(index)];
}

TCollectionItem* TCollection::Add() {
    TCollectionItem* item = NewItem();
    // Set before AfterAdded, so that Index() already works there. Update comes last and sees the
    // item with its defaults.
    item->collection_ = this;
    items_.push_back(item);
    item->AfterAdded();
    Changed(nullptr);
    return item;
}

void TCollection::Delete(int index) { delete Item(index); }

void TCollection::Clear() {
    // An empty collection reports no change.
    if (items_.empty()) return;
    const UpdateBlock block(*this);
    while (!items_.empty()) delete items_.back();
}

void TCollection::EndUpdate() {
    // Reports the collection as a whole, since nobody records which items changed in between.
    if (--updates_ == 0) Update(nullptr);
}

void TCollection::Changed(TCollectionItem* item) {
    if (updates_ == 0) Update(item);
}

void TCollection::Assign(TPersistent* source) {
    const auto* other = dynamic_cast<TCollection*>(source);
    if (!other) return TPersistent::Assign(source);
    // Clear would otherwise delete the very items that are to be copied.
    if (other == this) return;
    const UpdateBlock block(*this);
    Clear();
    for (TCollectionItem* item : other->items_) Add()->Assign(item);
}

#include "moc_collection.cpp"
