/*
 * Adds columns that users have defined to a grid's query. FillGridExtColumns loads their
 * definitions from GRIDCUSTOMCOLUMN and must run before UpdateSQLText, which appends them to the
 * select list and tries the result on the database. If a check or the trial fails, the grid gets
 * its own statement without the users' columns, and the error goes to OnCustomColumnsException.
 */
#include "framework/grids/grid_column_ext.h"

#include <algorithm>

#include "framework/data/connection_helpers.h"
#include "framework/data/xquery.h"
#include "platform/controls/form.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/foundation/sql_text.h"
#include "framework/foundation/thread_session.h"
#include "platform/data/dialect/select_parts.h"
#include "platform/runtime/string_list.h"

namespace {

const QString LineBreak = u"\r\n"_s;

// Letters and digits are meant in the Unicode sense, so Turkish letters pass; spaces, dots, quotes
// and an empty name do not.
bool IsPlainName(const QString& name) {
    return !name.isEmpty() && std::ranges::all_of(name, [](QChar c) { return c.isLetterOrNumber() || c == u'_'; });
}

[[noreturn]] void Refuse(const QString& reason) { throw Exception(GetTextById(-7153) + LineBreak + reason); }

// A user's SQL runs whenever the grid opens, for other users too, so it must be one expression that only reads.
void RequireReadOnlyColumn(const TGridColumnExt& column) {
    if (!IsPlainName(column.FieldName))
        Refuse(column.Caption + u": Alan adında yalnız harf, rakam ve alt çizgi olabilir."_s);
    if (!IsClosedExpression(column.Query))
        Refuse(column.Caption +
               u": Sorgu, yalnız okuma yapan tek bir ifade olmalıdır. Parantez ve tırnaklar kapanmalı; açıklama, "
               "değişken ve noktalı virgül kullanılmamalıdır."_s);
}

// Ends with a line break so that the rest of a split statement or a WHERE can follow directly.
QString SelectSql(const QStringList& columns, const QString& tables) {
    return u"Select "_s + LineBreak + u' ' + columns.join(u", "_s) + LineBreak + u" From "_s + tables + LineBreak;
}

// Whether the statement returns a row. Raises when the database refuses it.
bool TrySelect(TADOConnection* connection, const QString& statement) {
    TZelvarADOQuery rows;
    rows.Set_xqADOConnection(connection);
    // One row is enough to answer the question, however long the list is.
    rows.MaxRecords = 1;
    rows.SQL().SetText(statement);
    rows.ZelvarOpen();
    return !rows.IsEmpty();
}

}  // namespace

TGridColumnExt TGridColumnExt::FromRow(const TDataSet& row) {
    const auto text = [&row](QStringView name) { return row.FieldByName(name)->AsString(); };
    const auto number = [&row](QStringView name) { return int(row.FieldByName(name)->AsInteger()); };
    return {.Caption = text(u"COLUMNCAPTION"),
            .FieldName = text(u"FIELDNAME"),
            .ZdsType = number(u"ZDS"),
            .ColWidth = number(u"COLUMNWIDTH"),
            .Query = text(u"COLUMNQUERY"),
            .Inckeyno = number(u"INCKEYNO"),
            .GridName = text(u"CONTROLNAME")};
}

TGridColumnExt& TGridColumnExtList::Add(TGridColumnExt column) {
    // Each column has its own allocation, so the returned reference stays valid when the vector
    // grows.
    return *columns_.emplace_back(std::make_unique<TGridColumnExt>(std::move(column)));
}

TGridColumnExt* TGridColumnExtList::FindbyInckeyno(int AnInckeyno) const {
    const auto found = std::ranges::find(columns_, AnInckeyno, [](const auto& column) { return column->Inckeyno; });
    return found == columns_.end() ? nullptr : found->get();
}

TGridColumnExtManager::TGridColumnExtManager(const TControl* OwnerControl)
    : ownerControl_(OwnerControl), gridControlName_(CreateGridUniqName(OwnerControl)) {}

// Joins the form's class and the control's name, such as "TOrderForm.Grid1". All windows of one
// form class thus share their columns, and renaming the class or the control detaches the stored
// ones.
QString TGridColumnExtManager::CreateGridUniqName(const TControl* aOwner) {
    if (!aOwner) return {};
    const TForm* const form = aOwner->ParentForm();
    return (form ? form->ClassName() : QString()) + u'.' + aOwner->Name();
}

void TGridColumnExtManager::FillGridExtColumns() {
    try {
        TXQuery rows(nullptr);
        rows.SQL()->Add(u"SELECT * FROM GRIDCUSTOMCOLUMN "_s);
        rows.SQL()->Add(u"WHERE CONTROLNAME="_s + QuotedSQLStr(gridControlName_));
        rows.SQL()->Add(Sql(u"AND %1 in (%2,%3)", Raw(Session().TblWhrFN()), u"-1", Raw(Session().GetValueState())));
        // Rows are appended to the list without clearing it first, so this is meant to run once
        // per manager. Rows read before an error stay in the list.
        for (rows.Open(); !rows.Eof(); rows.Next()) GridColumnExtList.Add(TGridColumnExt::FromRow(rows));
    } catch (const Exception&) {
        // The grid also works without the users' columns.
    }
    // Outside the try block, so an exception from a handler reaches the caller instead of being
    // swallowed.
    if (GridColumnExtList.Count() > 0) OnCustomColumnsCreate(*this);
}

QString TGridColumnExtManager::UpdateSQLText(const QString& GridQuery) {
    if (GridColumnExtList.Count() == 0) return UpperAscii(GridQuery);
    // Quoted texts keep their case, because a Turkish database tells 'ALI' from 'ali' and would return other rows.
    const QString statement = UpperCaseSQLOutsideQuotes(GridQuery);
    try {
        const auto parts = SplitSelect(statement);
        if (!parts) Refuse(u"Bu listeye kolon eklenemez."_s);
        // The users' columns come after the grid's own, which keeps the positions of the existing
        // ones.
        const QString extended = SelectSql(QStringList(parts->columns) + UserColumnSqls(), parts->tables) + parts->rest;
        Validate(extended, *parts);
        return extended;
    } catch (const Exception& error) {
        // Refusals from the checks and from Validate both end here, so a bad column costs the user
        // the extra columns but not the list.
        OnCustomColumnsException(*this, error);
        return statement;
    }
}

QStringList TGridColumnExtManager::UserColumnSqls() const {
    QStringList texts;
    for (int i = 0; i < GridColumnExtList.Count(); ++i) {
        // Checked each time the text is built, because the definitions come from a table. One bad
        // column refuses them all.
        RequireReadOnlyColumn(GridColumnExtList[i]);
        texts.append(GridColumnExtList[i].ColSQL());
    }
    return texts;
}

void TGridColumnExtManager::Validate(QString SQL, const SelectParts& parts) const {
    // SQL is a copy, so whatever a handler does to it affects the trial run only; UpdateSQLText
    // returns its own text.
    OnBeforeValidateSQL(SQL);
    bool isAggregate = false;
    try {
        TXQuery login(nullptr);
        login.SetIPSSessionId(u"TestGridQuery"_s);
        login.OpenForTestConnection();
        // Only a refusal by the database matters here, so the result is ignored: an empty list is
        // valid too.
        TrySelect(login.DataBase(), SQL);
        // A server refuses an aggregate beside plain columns, but the embedded database sums the whole list up in one
        // row. An aggregate returns a row even for WHERE 1=0.
        isAggregate = !parts.isGrouped &&
                      TrySelect(login.DataBase(), SelectSql(UserColumnSqls(), parts.tables) + u" WHERE 1=0"_s);
    } catch (const Exception& error) {
        // Adds the general heading to the database's message. The aggregate refusal stands after
        // the try block so that it does not get that heading twice.
        Refuse(error.Message() + LineBreak);
    }
    // A column SUM(X) returns one row even under WHERE 1=0 and is refused, while a plain column
    // returns none and passes. Grouped statements skip the test, since an aggregate there has one
    // value per group.
    if (isAggregate)
        Refuse(
            u"Sorgu bütün listeye tek değer veriyor. Penceredeki örnek gibi, her satırın kendi değerini bulan "
            "bir sorgu yazınız."_s);
}

void TGridColumnExtManager::ShowWizard(const QString& GridOrjinalQuery) const {
    OpenWizard(nullptr, GridOrjinalQuery, ownerControl_);
}

// Deletes the stored definition only. A list that is already loaded keeps the column, and the
// result is 0 whether or not a row matched.
int TGridColumnExtManager::DeleteByIncKeyno(int AnInckeyno) {
    TXQuery(nullptr).Execute(u"DELETE FROM GRIDCUSTOMCOLUMN "_s + LineBreak + u"WHERE INCKEYNO="_s +
                             QuotedSQLStr(QString::number(AnInckeyno)));
    return 0;
}
