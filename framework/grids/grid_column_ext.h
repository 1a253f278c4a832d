#pragma once

#include <memory>
#include <vector>

#include "platform/runtime/event.h"

class Exception;
class TComponent;
class TControl;
class TDataSet;
struct SelectParts;

// A column that users added to a query grid.
struct TGridColumnExt {
    QString Caption;
    QString FieldName;
    int ZdsType = 0;
    int ColWidth = 0;
    QString Query;  // SQL expression, usually a SELECT of one value
    int Inckeyno = -1;
    QString GridName;

    static TGridColumnExt FromRow(const TDataSet& row);  // reads a row of GRIDCUSTOMCOLUMN
    QString DataFieldName() const { return u"ZCF_"_s + FieldName; }
    QString ColSQL() const { return u'(' + Query + u")  "_s + DataFieldName(); }
};

class TGridColumnExtList {
public:
    int Count() const { return int(columns_.size()); }
    TGridColumnExt& operator[](int index) const { return *columns_[size_t(index)]; }
    TGridColumnExt& Add(TGridColumnExt column);
    TGridColumnExt* FindbyInckeyno(int AnInckeyno) const;  // null for none

private:
    std::vector<std::unique_ptr<TGridColumnExt>> columns_;  // on the heap, because grids keep pointers to them
};

// Reads the columns that users have added to one grid, and adds them to the grid's statement. The grid opens even when
// the database refuses such a column.
class TGridColumnExtManager {
public:
    explicit TGridColumnExtManager(const TControl* OwnerControl);

    // The class of the form and the name of the grid, joined by a dot; empty without a grid.
    static QString CreateGridUniqName(const TControl* aOwner);
    const QString& GridControlName() const { return gridControlName_; }
    TGridColumnExtList GridColumnExtList;

    void FillGridExtColumns();
    // Returns the statement in capital letters, with the users' columns if they can be added.
    QString UpdateSQLText(const QString& GridQuery);
    void ShowWizard(const QString& GridOrjinalQuery) const;
    // Opens the wizard for adding columns. This folder can't include its form, so the form registers the function here.
    static inline void (*OpenWizard)(TComponent* owner, const QString& gridQuery, const TControl* grid) = nullptr;
    int DeleteByIncKeyno(int AnInckeyno);

    Event<TGridColumnExtManager&> OnCustomColumnsCreate;  // raised when at least one column was read
    Event<TGridColumnExtManager&, const Exception&> OnCustomColumnsException;
    Event<QString&> OnBeforeValidateSQL;  // may change the statement that tests the columns

private:
    QStringList UserColumnSqls() const;
    void Validate(QString SQL, const SelectParts& parts) const;

    const TControl* ownerControl_;
    QString gridControlName_;
};
