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
    QString Query;  // a SQL expression, as a rule a select of one value
    int Inckeyno = -1;
    QString GridName;

    static TGridColumnExt FromRow(const TDataSet& row);  // of GRIDCUSTOMCOLUMN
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
    std::vector<std::unique_ptr<TGridColumnExt>> columns_;  // grids point at them
};

// The users' own columns of one grid: reads them, and makes them part of the grid's statement. A column that the
// database does not take never stops the grid.
class TGridColumnExtManager {
public:
    explicit TGridColumnExtManager(const TControl* OwnerControl);

    // The class of the form and the name of the grid; nothing without a grid.
    static QString CreateGridUniqName(const TControl* aOwner);
    const QString& GridControlName() const { return gridControlName_; }
    TGridColumnExtList GridColumnExtList;

    void FillGridExtColumns();
    // The statement in capital letters, with the columns when they can be added.
    QString UpdateSQLText(const QString& GridQuery);
    void ShowWizard(const QString& GridOrjinalQuery) const;
    // A form, so it stands above the grids and enters itself here.
    static inline void (*OpenWizard)(TComponent* owner, const QString& gridQuery, const TControl* grid) = nullptr;
    int DeleteByIncKeyno(int AnInckeyno);

    Event<TGridColumnExtManager&> OnCustomColumnsCreate;  // at least one was read
    Event<TGridColumnExtManager&, const Exception&> OnCustomColumnsException;
    Event<QString&> OnBeforeValidateSQL;  // may change what the database is asked

private:
    QStringList UserColumnSqls() const;
    void Validate(QString SQL, const SelectParts& parts) const;

    const TControl* ownerControl_;
    QString gridControlName_;
};
