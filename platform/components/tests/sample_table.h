/*
 * Declares a table component for tests, together with the column, collection and filter classes
 * that it publishes. Simple values and references are set directly, while the filter, the fields
 * and the columns are parts of the table that are reached by pointer and filled in place. The
 * state is special because setting it can fire AfterOpen, which has to wait until loading is over.
 */
#pragma once

#include "platform/components/collection.h"
#include "platform/components/component.h"
#include "platform/runtime/string_list.h"

// A column points to a table and the table contains its columns, so one of the two must be
// declared in advance.
class TSampleTable;

class TSampleColumn : public TCollectionItem {
    Q_OBJECT
    Q_PROPERTY(QString Title MEMBER Title)
    Q_PROPERTY(TSampleTable* Source MEMBER Source)

public:
    QString Title;
    TSampleTable* Source = nullptr;
};

class TSampleColumns : public TCollectionOf<TSampleColumn> {
    Q_OBJECT
};

class TSampleFilter : public TPersistent {
    Q_OBJECT
    Q_PROPERTY(QString Text MEMBER Text)

public:
    QString Text;
};

// Has a property of each kind that form resources support.
class TSampleTable : public TComponent {
    Q_OBJECT
    Q_PROPERTY(QString TableName MEMBER TableName)
    Q_PROPERTY(TSampleTable* Master READ Master WRITE SetMaster)
    Q_PROPERTY(TOptions Options READ Options WRITE SetOptions)
    Q_PROPERTY(TState State READ State WRITE SetState)
    Q_PROPERTY(TSampleFilter* Filter READ Filter)
    Q_PROPERTY(TStringList* Fields READ Fields)
    Q_PROPERTY(TSampleColumns* Columns READ Columns)
    Q_PROPERTY(TNotifyEvent AfterOpen MEMBER AfterOpen)

public:
    enum class TState { tsClosed, tsBrowse };
    Q_ENUM(TState)
    enum TOption { opReadOnly = 1, opCached = 2 };
    Q_DECLARE_FLAGS(TOptions, TOption)
    Q_FLAG(TOptions)

    using TComponent::TComponent;

    QString TableName;
    TSampleTable* Master() const { return master_; }
    // Only the pointer is stored, so the table does not own its master.
    void SetMaster(TSampleTable* master) { master_ = master; }
    TOptions Options() const { return options_; }
    void SetOptions(TOptions options) { options_ = options; }
    TState State() const { return state_; }
    // While the table is being read from its resource, this only stores the state. Loaded() then opens the table.
    void SetState(TState state);
    // The filter is a member of the table, so the pointer is valid only as long as the table
    // lives.
    TSampleFilter* Filter() const { return &filter_; }
    TStringList* Fields() const { return &fields_; }
    TSampleColumns* Columns() const { return &columns_; }
    TNotifyEvent AfterOpen;

protected:
    void Loaded() override;

private:
    TSampleTable* master_ = nullptr;
    TOptions options_;
    // A table whose resource gives no State stays closed, and Loaded() then fires nothing.
    TState state_ = TState::tsClosed;
    mutable TSampleFilter filter_;
    mutable TStringList fields_;
    mutable TSampleColumns columns_;
};
