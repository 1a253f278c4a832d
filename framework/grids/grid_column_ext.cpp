#include "framework/grids/grid_column_ext.h"

#include <algorithm>

#include "framework/data/xquery.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/foundation/thread_session.h"
#include "platform/controls/form.h"
#include "platform/data/dialect/select_parts.h"
#include "platform/runtime/string_list.h"

namespace {

const QString LineBreak = u"\r\n"_s;

bool IsPlainName(const QString& name) {
    return !name.isEmpty() && std::ranges::all_of(name, [](QChar c) { return c.isLetterOrNumber() || c == u'_'; });
}

// What users write runs whenever the grid opens, for others as well: it must stay the value of a column.
void RequireColumn(const TGridColumnExt& column) {
    if (!IsPlainName(column.FieldName) || !IsClosedExpression(column.Query))
        throw Exception(GetTextById(-7153) + LineBreak + column.Caption);
}

}  // namespace

TGridColumnExt& TGridColumnExtList::Add(TGridColumnExt column) {
    return *columns_.emplace_back(std::make_unique<TGridColumnExt>(std::move(column)));
}

TGridColumnExt* TGridColumnExtList::FindbyInckeyno(int AnInckeyno) const {
    const auto found = std::ranges::find(columns_, AnInckeyno, [](const auto& column) { return column->Inckeyno; });
    return found == columns_.end() ? nullptr : found->get();
}

TGridColumnExtManager::TGridColumnExtManager(const TControl& OwnerControl)
    : gridControlName_(CreateGridUniqName(OwnerControl)) {}

QString TGridColumnExtManager::CreateGridUniqName(const TControl& aOwner) {
    const TForm* const form = aOwner.ParentForm();
    return (form ? form->ClassName() : QString()) + u'.' + aOwner.Name();
}

void TGridColumnExtManager::FillGridExtColumns() {
    try {
        TXQuery rows(nullptr);
        rows.SQL()->Add(u"SELECT * FROM GRIDCUSTOMCOLUMN "_s);
        rows.SQL()->Add(u"WHERE CONTROLNAME="_s + QuotedSQLStr(gridControlName_));
        rows.SQL()->Add(
            u"AND %1 in (%2,%3)"_s.arg(Session().TblWhrFN(), QuotedSQLStr(u"-1"), Session().GetValueState()));
        const auto text = [&rows](const char16_t* name) { return rows.FieldByName(name)->AsString(); };
        const auto number = [&rows](const char16_t* name) { return int(rows.FieldByName(name)->AsInteger()); };
        for (rows.Open(); !rows.Eof(); rows.Next())
            GridColumnExtList.Add({.Caption = text(u"COLUMNCAPTION"),
                                   .FieldName = text(u"FIELDNAME"),
                                   .ZdsType = number(u"ZDS"),
                                   .ColWidth = number(u"COLUMNWIDTH"),
                                   .Query = text(u"COLUMNQUERY"),
                                   .Inckeyno = number(u"INCKEYNO"),
                                   .GridName = gridControlName_});
    } catch (const Exception&) {
        // The grid works without them.
    }
    if (GridColumnExtList.Count() > 0) OnCustomColumnsCreate(*this);
}

QString TGridColumnExtManager::UpdateSQLText(const QString& GridQuery) {
    const QString statement = UpperAscii(GridQuery);
    if (GridColumnExtList.Count() == 0) return statement;
    try {
        const QString extended = WithColumns(statement);
        QString errors;
        if (!ValidateSQL(extended, errors)) throw Exception(GetTextById(-7153) + LineBreak + errors);
        return extended;
    } catch (const Exception& error) {
        OnCustomColumnsException(*this, error);
        return statement;
    }
}

QString TGridColumnExtManager::WithColumns(const QString& statement) const {
    const auto parts = TakeSelectApart(statement);
    if (!parts) throw Exception(GetTextById(-7153));
    QStringList columns{parts->columns};
    for (int i = 0; i < GridColumnExtList.Count(); ++i) {
        RequireColumn(GridColumnExtList[i]);
        columns.append(GridColumnExtList[i].ColSQL());
    }
    return u"Select "_s + LineBreak + u' ' + columns.join(u", "_s) + LineBreak + u" From "_s + parts->tables +
           LineBreak + parts->rest;
}

bool TGridColumnExtManager::ValidateSQL(QString SQL, QString& errors) const {
    OnBeforeValidateSQL(SQL);
    try {
        TXQuery connection(nullptr);
        connection.SetIPSSessionId(u"TestGridQuery"_s);
        connection.OpenForTestConnection();
        TZelvarADOQuery rows;
        rows.Set_xqADOConnection(connection.DataBase());
        rows.MaxRecords = 1;
        rows.SQL().SetText(SQL);
        rows.ZelvarOpen();
        return true;
    } catch (const Exception& error) {
        errors += error.Message() + LineBreak;
        return false;
    }
}

int TGridColumnExtManager::DeleteByIncKeyno(int AnInckeyno) {
    TXQuery(nullptr).Execute(u"DELETE FROM GRIDCUSTOMCOLUMN "_s + LineBreak + u"WHERE INCKEYNO="_s +
                             QuotedSQLStr(QString::number(AnInckeyno)));
    return 0;
}
