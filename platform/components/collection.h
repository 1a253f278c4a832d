#pragma once

#include <vector>

#include "platform/runtime/object.h"

class TCollection;

// One of the things that a collection holds: a column, a panel of a status bar.
class TCollectionItem : public TPersistent {
    Q_OBJECT

public:
    ~TCollectionItem() override;

    TCollection* Collection() const { return collection_; }
    int Index() const;  // -1 outside a collection

protected:
    // A new item has its place: the time for defaults that depend on it.
    virtual void AfterAdded() {}
    // To be called when the item looks different.
    void Changed();

private:
    friend class TCollection;
    TCollection* collection_ = nullptr;
};

// Makes, orders and frees its items. Define one with TCollectionOf.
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

    // Between the two nobody is told of changes; calls may nest.
    void BeginUpdate() { ++updates_; }
    void EndUpdate();

    // Copies the items of another collection over its own.
    void Assign(TPersistent* source) override;

    // One that no collection holds yet.
    virtual TCollectionItem* NewItem() const = 0;

protected:
    // An item changed, or, with none, the collection as a whole.
    virtual void Update(TCollectionItem*) {}

private:
    friend class TCollectionItem;
    void Changed(TCollectionItem* item);

    TPersistent* owner_;
    std::vector<TCollectionItem*> items_;
    int updates_ = 0;
};

// BeginUpdate and EndUpdate around a block.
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
