/*
 * Changes columns of many rows with one UPDATE, built from the assignments and restrictions
 * confirmed in the wizard. ChangeBtn2Click passes the assignments to Change, which builds the
 * condition, checks the right for each company concerned and runs the statement in a transaction.
 * Derived forms must name the table and its key before FormShow. TScaleQuickChangeForm sets
 * RowCondition first and then leaves the work to the same path.
 */
#include "module/entry/hizli_deg_form.h"

#include "framework/controls/zel_bit_button.h"
#include "framework/data/conn_transactions.h"
#include "framework/data/sql.h"
#include "framework/forms/program_help.h"
#include "framework/foundation/messages.h"
#include "framework/reports/selection_sql.h"
#include "module/common/batch_run.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_session.h"
#include "module/common/payroll_settings.h"
#include "module/shell/mir_main_form.h"
#include "module/shell/moved_period.h"
#include "platform/controls/standard.h"
#include "platform/runtime/string_list.h"

#include "module/entry/hizli_deg_form.form.inc"

void THizliDegForm::FormCreate(TObject* Sender) {
    constexpr int ownerOfCalculations = 4;
    constexpr int firstDirection = -1493;
    TChangeWizardForm::FormCreate(Sender);
    MaxEntryCount = 60;
    for (const int text : {2440, 642, 2441, 1531}) HesapTipiCombo->Items()->Add(GetTextById(text, ownerOfCalculations));
    // The text numbers run downwards: item 0 gets -1493, item 1 gets -1494.
    for (int i = 0; i < YuvarTip->Items()->Count(); ++i) YuvarTip->Items()->Set(i, GetTextById(firstDirection - i));
}

void THizliDegForm::NameColumns(const QString& heading, const QStringList& captions) {
    Saha1_L->SetCaption(heading);
    Saha2_L->SetCaption(heading);
    SahaLB1->Items()->Append(captions);
    // The second list lacks the key column, so its item 0 is column 1 of the first list.
    SahaLB2->Items()->Append(captions.mid(1));
}

void THizliDegForm::FormShow(TObject* Sender) {
    TChangeWizardForm::FormShow(Sender);
    // The defaults are set here and not in FormCreate, because a derived form names its table only
    // after the inherited FormCreate has run.
    if (QueryTableName.isEmpty()) QueryTableName = HizliDeg_TName;
    if (QueryPrimaryField.isEmpty()) QueryPrimaryField = PrimaryField;
    for (int field = 0; field < Kisit_Fields.size(); ++field) {
        SetColumnNames(field, Kisit_Fields[field]);
        SetColumnDataTypes(field, Kisit_Field_Types[field]);
    }
}

void THizliDegForm::FormActivate(TObject*) { Session().SetZelvar_Program(ZelPrgNo()); }

void THizliDegForm::HelpButton1Click(TObject*) { ShowProgramHelp({}); }

// --- Building and running the statement ---

// Copies the confirmed restrictions to where reports keep theirs. Returns false when there are none.
bool THizliDegForm::CopyConfirmedRestrictions() {
    // Restrictions of an earlier run would otherwise stay in force.
    Data.ClearArray(SelectInfoId);
    int line = 0;
    for (const RestrictionEntry& entry : Restrictions) {
        if (entry.KisitText.isEmpty()) continue;
        const TFieldType type = Kisit_Field_Types[entry.field];
        QString values = FormatRestrictionValue(type, entry.Value1s);
        // A range becomes a single text, such as "10 And 20".
        if (entry.KisitTur == IsBetween) values += u" And "_s + FormatRestrictionValue(type, entry.Value2s);
        SetSelectInfo(line, entry.field);
        SetSelectTypeInfo(line, entry.KisitTur);
        SetSelectInfoDetail(line, values);
        SetSelectInfoAndOr(line, entry.AndOrs);
        // The line number rises only in this last call, so the five settings of a restriction
        // share a line and skipped entries leave no gap.
        SetSelectInfoNot(line++, entry.Nots);
    }
    return line > 0;
}

// Reads the restrictions that CopyConfirmedRestrictions stored, so that method must have run
// before.
QString THizliDegForm::BuildKeySelect() const {
    TStringList select;
    select.Add(Sql(u"SELECT %1 FROM %2", Raw(QueryPrimaryField), Raw(QueryTableName)));
    if (!RowCondition.isEmpty()) select.Add(u"WHERE "_s + RowCondition);
    BuildWhereClauseFromArray(select, *this);
    return select.Text();
}

// With key HESAPKODU and a restriction, a scale yields WHERE (yil=2024 and ay=5) AND HESAPKODU
// IN(SELECT ...). RowCondition stands both outside and inside the subselect, since the same key
// may also occur in rows that must not change.
QString THizliDegForm::BuildCondition() {
    QStringList conditions;
    if (!RowCondition.isEmpty()) conditions.append(RowCondition);
    if (CopyConfirmedRestrictions()) conditions.append(Sql(u"%1 IN(%2)", Raw(PrimaryField), Raw(BuildKeySelect())));
    // Companies may use the same codes, so a restriction to companies must also hold for the changed rows.
    QString companies;
    for (const RestrictionEntry& entry : Restrictions)
        if (!entry.KisitText.isEmpty() && Kisit_Fields[entry.field] == u"ISYERI")
            companies += (companies.isEmpty() ? QString() : entry.AndOrs ? u" AND "_s : u" OR "_s) + entry.KisitText;
    // The brackets are needed because AND binds more tightly than OR: without them, the second of
    // two companies would escape the other conditions.
    if (!companies.isEmpty()) conditions.append(u'(' + companies + u')');
    return conditions.isEmpty() ? QString() : u" WHERE "_s + conditions.join(u" AND ");
}

void THizliDegForm::Change(const QString& assignments) {
    // Built once and used twice, so the companies checked below are those whose rows the UPDATE
    // touches.
    const QString condition = BuildCondition();
    const QString statement = Sql(u"UPDATE %1 SET %2", Raw(HizliDeg_TName), Raw(assignments)) + condition;
    WriteInternalLog(HizliDeg_TName, statement);
    // The current company heads the list, so its right is demanded even if no row matches.
    QStringList companies{CurrentCompany()};
    for (const TXQuery& row : Rows(Sql(u"SELECT DISTINCT ISYERI FROM %1", Raw(HizliDeg_TName)) + condition))
        companies.append(Text(row, u"ISYERI"));
    for (const QString& company : companies) DemandRightToWorkIn(company, InsertOperation);
    ConnTransaction transaction;
    LockCompanies(companies);
    // Checked after locking, so that the period is judged in the state in which the statement will
    // run.
    RefuseMovedPeriod();
    Update_Query->Execute(statement);
    transaction.Commit();
}

void THizliDegForm::ChangeBtn2Click(TObject*) {
    enum { DoneText = 501, OwnerOfDoneText = 100, FailedText = -439 };
    WriteInternalLog(HizliDeg_TName, u"Hizli Değişiklik İşlemi başladı"_s);
    try {
        // Without a confirmed assignment no statement is run and no message appears; the form just
        // closes, as it also does after an error.
        if (const QStringList assignments = ConfirmedAssignments(); !assignments.isEmpty()) {
            Change(assignments.join(u", "));
            ShowMessageBox(GetTextById(DoneText, OwnerOfDoneText), InformationMessage);
            WriteInternalLog(HizliDeg_TName, u"Hızlı değişiklik işlemi bitti."_s);
        }
    } catch (const Exception& error) {
        ShowMessageBox(GetTextById(FailedText) + u"\r\n"_s + error.Message(), InformationMessage);
    }
    Close();
}

void TScaleQuickChangeForm::ChangeBtn2Click(TObject* Sender) {
    if (!CheckUserRight(Session().Zelvar_Modul(), Session().Zelvar_Program(), InsertOperation, EmptyDate, true, false,
                        {}))
        return Close();
    const CompanyMonth month = MirMainForm->Month();
    // Taken at the click, so the month open at that moment counts. The condition must be complete
    // before the inherited handler builds the statement from it.
    RowCondition = Sql(u"(yil=%1 and ay=%2)", month.year, month.month);
    // Only the head office may change other companies: a branch could neither see nor undo what it changed there.
    if (!PayrollSession().MerkezMi) RowCondition += Sql(u" and isyeri=%1", month.company);
    THizliDegForm::ChangeBtn2Click(Sender);
}

#include "moc_hizli_deg_form.cpp"
