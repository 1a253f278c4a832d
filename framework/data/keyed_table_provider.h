#pragma once

#include "framework/data/query_provider.h"

// Reads one table in the order of its key, a packet at a time, and writes the selects itself: large tables can be
// browsed without being read whole.
class TIntSQLQuery : public TComponent, public IXQuerySubCompInt {
    Q_OBJECT

public:
    TIntSQLQuery(TComponent* owner, TDataBaseType database);
    ~TIntSQLQuery() override;

    // A new value closes the provider. The next opening uses it.
    void SetTableName(const QString& value) { SetText(tableName_, value); }
    void SetIndexFieldNames(const QString& value) { SetText(indexFieldNames_, value); }  // "ISYERI;SICILNO DESC"
    void SetFilter(const QString& value) { SetText(filter_, value); }
    void SetFiltered(bool value);  // whether the filter is applied
    void SetSelectedFields(const QString& value) { SetText(selectedFields_, value); }
    void SetMaxRecord(int value);  // rows of a packet; -1 for all
    bool IsItWorkPlace = false;
    bool IsOlderThanSave = false;  // whether a row was saved since the rows were loaded
    Event<TIntSQLQuery*, QString&> OnGridSQLGenereted;

    void ZelvarOpen();
    // Both read the table again from its first row. `fieldNames` and `directions` have one line for each field, and a
    // direction is ASC or DESC.
    void SetFilterText(const QString& condition);
    void SetOrderFields(const QString& fieldNames, const QString& directions);

    // Finds the rows whose first key fields have these values, in key order. Null and "#Null#" find rows where the
    // column is null.
    bool FindKey(const std::vector<Variant>& values);
    bool Found() const { return found_; }
    bool IsOpen() const { return rows_->Active(); }

    TADOConnection* xqADOConnection() const override { return rows_->Connection(); }
    void Set_xqADOConnection(TADOConnection* connection) override { rows_->Set_xqADOConnection(connection); }
    bool xqNavigate(TFetchOperation kind) override;
    int xqMoveBy(int distance) override;
    TDataSet& xqRows() override { return *rows_; }
    void xqClose() override;

private:
    enum class ReadPosition { Open, Next, Prior, Last, ExactKey, PartialKey };
    struct OrderField {
        QString name;
        bool ascending = true;
        Variant value;  // in the reference row, beyond which the next packet begins
        TFieldType type = ftUnknown;
    };

    void SetText(QString& text, const QString& value);
    void ParseKey();
    void Read(ReadPosition position, bool reversed);
    QString BuildSelect(ReadPosition position, bool reversed) const;
    QString ConditionBeyondReferenceRow(bool after) const;
    QString KeyCondition() const;
    std::vector<OrderField> Order() const;
    void StoreReferenceRow();
    bool IsOutdated() const;
    void ReadNeighbourPacket(ReadPosition position);
    void MoveToNeighbourRow(ReadPosition position);  // Next or Prior
    bool MoveToNextLoadedRow();

    std::unique_ptr<TZelvarADOQuery> rows_;
    TDataBaseType database_;
    QString tableName_;
    QString indexFieldNames_;
    QString filter_;
    bool filtered_ = false;
    QString selectedFields_;
    QString filterText_;
    int maxRecord_ = -1;

    std::vector<OrderField> key_;
    std::vector<OrderField> order_;  // chosen by the user; the key is appended to it
    size_t searchedFieldCount_ = 0;  // by how many key fields FindKey searches
    bool found_ = false;
    bool tableIsEmpty_ = true;
    bool reversed_ = false;           // the loaded rows are in reverse order
    bool startsInsideTable_ = false;  // the loaded rows don't begin at an end of the table
    bool fromSearch_ = false;
    TDateTime readAt_ = 0;
};
