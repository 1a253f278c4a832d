#pragma once

#include "framework/data/query_provider.h"

// Reads one table in the order of its key, a packet at a time, and writes the selects itself: large tables can be
// browsed without being read whole.
class TIntSQLQuery : public TComponent, public IXQuerySubCompInt {
    Q_OBJECT

public:
    TIntSQLQuery(TComponent* owner, TDataBaseType database);
    ~TIntSQLQuery() override;

    // Texts close the provider; the next opening uses them.
    void SetTableName(const QString& value) { SetText(tableName_, value); }
    void SetIndexFieldNames(const QString& value) { SetText(indexFieldNames_, value); }  // "ISYERI;SICILNO DESC"
    void SetFilter(const QString& value) { SetText(filter_, value); }
    void SetFiltered(bool value);  // whether the filter counts
    void SetSelectedFields(const QString& value) { SetText(selectedFields_, value); }
    void SetMaxRecord(int value);  // rows of a packet; -1 for all
    bool IsItWorkPlace = false;
    Event<TIntSQLQuery*, QString&> OnGridSQLGenereted;

    void ZelvarOpen();
    // Both read again from the first row. Lines of field names and of ASC or DESC.
    void SetFilterText(const QString& condition);
    void SetOrderFields(const QString& fieldNames, const QString& directions);

    // The rows whose first key fields have these values, in key order. Null and "#Null#" search for nothing in the
    // column.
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
        Variant value;  // of the reference row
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
    std::vector<OrderField> order_;  // asked for by the user; the key follows it
    size_t searchedFieldCount_ = 0;  // key fields of a running search
    bool found_ = false;
    bool tableIsEmpty_ = true;        // the table has no row at all
    bool reversed_ = false;           // the rows held are in the opposite order
    bool startsInsideTable_ = false;  // they begin somewhere in the middle
    bool fromSearch_ = false;
    TDateTime readAt_ = 0;
};
