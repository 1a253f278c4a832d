#pragma once

#include "module/shell/pchild_form.h"
#include "platform/data/data_source.h"

class TKeyEdit;
class TXQuery;
class TZelvarGrid;

// Base of the windows that edit the rows of one table: fields above, the list below. The form has the query, with table
// and key, and the fields; FormCreate calls EditTable. Without any handler the window then works like this:
//
// - The navigator works on the query while the window is active.
// - Leaving a TKeyEdit shows the row with that key or begins a new one. A row without a key is not stored.
// - Entering the shadow edit stores the row, and the focus returns to the first field.
// - A list without columns gets one for each field, and a column without a title gets the caption of its
//   field. A value that is chosen from items is listed as its item.
//
// Handlers that the form binds are called as well. A key's OnExit runs before the search and may refuse it.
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
        ColumnValues newRow;          // initial values of a new row, such as the company
        // When false, keys only find stored rows, and no row can be deleted. A window without keys still creates its
        // row if that is missing.
        bool addsRows = true;
        bool needsRightForMonth = false;  // the company's month must lie within the user's dates
        // A row of another table that is shown and edited with this one. Input there marks this row as edited, and is
        // dropped when this row is cancelled or left. The form posts it while this row is being saved.
        TDataSource* companion = nullptr;
        TWinControl* firstField = nullptr;  // gets the focus in each row; without one the first field does
    };

protected:
    void EditTable(Table table);
    // Shows other rows of the table, such as those of another employee. The focus stays where it is.
    void ShowRows(const QString& select, ColumnValues newRow);
    // Sets a part of the key that is chosen instead of typed. The last part is still to be entered.
    void ChooseKeyPart(const QString& column, const Variant& value);
    // For a key that was completed without leaving its last edit: shows the stored row with this key, if there is one,
    // instead of the new row.
    void ShowStoredRowOfKey();
    // Marks the row as edited when the input is outside its own fields.
    void MarkRowAsEdited();
    void GoToFirstField();
    // Shows the stored row with this key, or begins a new one.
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
    ColumnValues newKey_;          // key of the row that is being created
    std::unique_ptr<TDataLink> listener_, companionListener_;
    bool isMoving_ = false;  // the form itself moves the focus or the row, not the user
};
