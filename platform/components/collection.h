#pragma once

#include <vector>

#include "platform/runtime/object.h"

class TCollection;

// An item of a collection, for example a column of a grid or a panel of a status bar.
class TCollectionItem : public TPersistent {
    Q_OBJECT

public:
    ~TCollectionItem() override;

    TCollection* Collection() const { return collection_; }
    int Index() const;  // -1 outside a collection

protected:
    // Called when a new item has been added to its collection, to set defaults that depend on its index.
    virtual void AfterAdded() {}
    // Call this when the item's appearance has changed.
    void Changed();

private:
    friend class TCollection;
    TCollection* collection_ = nullptr;
};

// Creates its items, keeps them in order and frees them. Derive collections from TCollectionOf.
class TCollection : public TPersistent {
    Q_OBJECT

public:
    explicit TCollection(TPersistent* owner = nullptr) : owner_(owner) {}
    ~TCollection() override;

    TPersistent* Owner() const { return owner_; }
    int Count() const { return int(items_.size()); }
    TCollectionItem* Item(int index) const;  // raises EListError
    TCollectionItem* Add();
    void Delete(int index);
    void Clear();

    // Between these two calls Update isn't called for each change, but once at the end. Calls may nest.
    void BeginUpdate() { ++updates_; }
    void EndUpdate();

    // Replaces the items by copies of another collection's items.
    void Assign(TPersistent* source) override;

    // Creates an item that belongs to no collection yet.
    virtual TCollectionItem* NewItem() const = 0;

protected:
    // Called with the item that changed, or with null when the collection as a whole changed.
    virtual void Update(TCollectionItem*) {}

private:
    friend class TCollectionItem;
    void Changed(TCollectionItem* item);

    TPersistent* owner_;
    std::vector<TCollectionItem*> items_;
    int updates_ = 0;
};

// Calls BeginUpdate, and EndUpdate at the end of the block.
class UpdateBlock {
public:
    explicit UpdateBlock(TCollection& collection) : collection_(collection) { collection_.BeginUpdate(); }
    ~UpdateBlock() noexcept(false) { collection_.EndUpdate(); }
    UpdateBlock(const UpdateBlock&) = delete;
    UpdateBlock& operator=(const UpdateBlock&) = delete;

private:
    TCollection& collection_;
};

template <class T>
class TCollectionOf : public TCollection {
public:
    using ItemType = T;
    using TCollection::TCollection;

    T* Item(int index) const { return static_cast<T*>(TCollection::Item(index)); }
    T* Add() { return static_cast<T*>(TCollection::Add()); }

    TCollectionItem* NewItem() const override { return new T; }
};
