#pragma once

#include "module/shell/pchild_form.h"
#include "platform/data/data_source.h"

class TKeyEdit;
class TXQuery;
class TZelvarGrid;

// A window that keeps the rows of one table: fields above, the list below. Its resource has the query, with table and
// key, and the fields; FormCreate calls EditTable. From then on, without a handler:
//
// - the navigator works on the query while the window is active;
// - leaving a TKeyEdit shows the row with that key, or begins a new one, and a row without its key is not stored;
// - the shadow edit stores the row, and the focus returns to the first field;
// - a list without columns gets one for each field, a column without a title is called what its field is called, and a
//   value that is chosen from items is listed as its item.
//
// Handlers that the resource binds hold all the same. A key's OnExit runs before the search and may refuse it.
class TTableEditorForm : public TPFormChild {
    Q_OBJECT

public:
    using TPFormChild::TPFormChild;
    ~TTableEditorForm() override;

    using ColumnValues = std::vector<std::pair<QString, Variant>>;
    struct Table {
        TDataSource* source = nullptr;
        QString select;
        TZelvarGrid* list = nullptr;  // shows the same rows unless it has a select of its own
        ColumnValues newRow;          // what a new row begins with: the company, a usual choice
        // Without it, keys only find rows and none is deleted. A window without keys still begins its missing row.
        bool addsRows = true;
        bool needsRightForMonth = false;  // the company's month must lie within the user's dates
        // A row of another table that is shown and edited with this one. Input there makes this row pending, and goes
        // when this row is cancelled or left; the form posts it inside this row's save.
        TDataSource* companion = nullptr;
        TWinControl* firstField = nullptr;  // where each row begins, if not at the top
    };

protected:
    void EditTable(Table table);
    // Other rows of the table, such as those of another employee. The focus stays where it is.
    void ShowRows(const QString& select, ColumnValues newRow);
    // For a part of the key that is not typed but chosen: as if it had been typed and more were to follow.
    void ChooseKeyPart(const QString& column, const Variant& value);
    // For a key that was put together without leaving its last edit: a new row gives way to the stored one.
    void ShowStoredRowOfKey();
    // Input that stands elsewhere makes the row pending.
    void MarkRowAsEdited();
    void GoToFirstField();
    // The stored row with these values of the key, or else a new one.
    void ShowRow(const ColumnValues& key);
    TXQuery& Row() const { return *query_; }
    bool IsNewRow() const;

    void Activate() override;

private:
    class Listener;
    class CompanionListener;

    void BindQuery();
    void BindControls();
    void ShowButtons() const;
    void DropCompanionInput() const;

    void HandleKeyExit(TKeyEdit& edit, const TNotifyEvent& check);
    ColumnValues BuildKey(const QString& column, const Variant& value) const;
    std::optional<std::vector<Variant>> FindStoredKey(const ColumnValues& sought) const;
    void BeginRow(const ColumnValues& key);

    void CheckBeforePost() const;
    void ShadowEntered(TObject* Sender);

    Table table_;
    TXQuery* query_ = nullptr;
    std::vector<TKeyEdit*> keys_;  // in tab order
    ColumnValues newKey_;          // while a row is begun
    std::unique_ptr<TDataLink> listener_, companionListener_;
    bool isMoving_ = false;  // of its own accord: the user has left no field
};
