/*
 * Overwrites the current month's payroll lines with those of another month, which may belong to
 * another company. The window proposes the previous month of the current company. When the run
 * starts, the source is checked, the employees are counted and the clerk is asked. Only then does
 * SelectedEmployees::Together copy the lines for the current company.
 */
#include "module/utilities/puantaj_copy_frm.h"

#include "framework/controls/code_name.h"
#include "framework/foundation/versions.h"
#include "module/common/questions.h"
#include "module/utilities/line_moves.h"
#include "module/utilities/tool_window.h"

#include "module/utilities/puantaj_copy_frm.form.inc"

namespace {
const ProgramForm<TPuantajCopyFrm> registration;

// Looks for a line in a closed part of the month (AYICI above 0) that the source has too, with the
// same part, employee, kind and item number. The answer only adds a warning to the question and
// doesn't stop the run.
bool RewritesPaidParts(const CompanyMonth& month, const CompanyMonth& source) {
    return HasRow(
        Sql(u"SELECT P.TIP FROM PUANTAJ P, PUANTAJ S WHERE %1 AND %2 AND P.AYICI > 0 AND S.AYICI = P.AYICI AND "
            "S.SICILNO = P.SICILNO AND S.TIP = P.TIP AND S.SIRA_NO = P.SIRA_NO",
            month.ConditionOfAllParts(u"P"), source.ConditionOfAllParts(u"S")));
}

// If `month` has more closed parts than `source`, copying the lines would pay the days of these parts again.
bool PaysClosedPartsAgain(const CompanyMonth& month, const CompanyMonth& source) {
    // If the highest part in the source is 0 and KACAYICI is 1, then 0 < 1 and the row is
    // returned. A source without lines has a maximum of NULL, which fails the comparison, so the
    // answer is false.
    return HasRow(
        Sql(u"SELECT MAX(P.AYICI) FROM PUANTAJ P WHERE %1 HAVING MAX(P.AYICI) < (SELECT KACAYICI FROM SIRKET "
            "WHERE ISYERI = %2)",
            source.ConditionOfAllParts(u"P"), month.company));
}

}  // namespace

void TPuantajCopyFrm::FormCreate(TObject* Sender) {
    TCompanyToolForm::FormCreate(Sender);
    SetItemCaptions(*rgKopyala->Items(), {357, 369, 370, 502});
    const CompanyMonth month = CompanyMonth::Current();
    ShowMonth({month.year, month.month - 1}, *Ay, *Yil);
    NEIsYeri->SetText(month.company);
    // While these controls are disabled, RaporBtn1Click ignores the text in NEIsYeri and copies
    // within the current company.
    for (TControl* control : std::initializer_list<TControl*>{NEIsYeri_L, NEIsYeri, RBtnIsyeri})
        control->SetEnabled(IsApprovedVersionAtLeast(3, 0, 12));
}

void TPuantajCopyFrm::AyExit(TObject*) {
    if (Ay->AsInteger() < 1 || Ay->AsInteger() > 12) RefuseQuietly(*Ay, u"Ay 1 ile 12 arasında olmalı."_s);
}

void TPuantajCopyFrm::RBtnIsyeriClick(TObject*) {
    PickInto(*NEIsYeri, {.table = u"TBLSIRKET"_s,
                         .columns = {{u"ISYERI"_s, GetIdText(579)}, {u"UNVAN"_s, GetIdText(235)}},
                         .title = GetIdText(1667)});
}

void TPuantajCopyFrm::RaporBtn1Click(TObject* Sender) {
    TCompanyToolForm::RaporBtn1Click(Sender);
    const auto copyLines = [this](BatchRun& run) {
        constexpr int all = 3;
        const CompanyMonth month = CompanyMonth::Current();
        const LineCopy copy{
            .source = {MonthIn(*Ay, *Yil), NEIsYeri->Enabled() ? NEIsYeri->Text().trimmed() : month.company},
            .kind = rgKopyala->ItemIndex() == all ? std::nullopt : std::optional(rgKopyala->ItemIndex() + 1),
            .copiesStoredAmounts = CBKayKop->Checked()};
        // This check has to come first: PaysClosedPartsAgain finds nothing for a source without
        // lines and so wouldn't stop a mistyped company.
        if (!HasRow(Sql(u"SELECT ISYERI FROM SIRKET WHERE ISYERI = %1", copy.source.company)))
            Refuse(*NEIsYeri,
                   u"İşyeri kodunu kontrol ediniz. Başka bir işyerinin puantajını yalnız merkez işyerindeyken "
                   "kopyalayabilirsiniz."_s);
        if (PaysClosedPartsAgain(month, copy.source))
            Refuse(*Ay,
                   u"Bu ayın ödenmiş ay içi dönemi var. %1 puantajı kopyalanırsa o dönemin günleri yeniden ödenir. "
                   "Kalan günleri 24 numaralı programda giriniz."_s.arg(copy.source.Caption()));
        // The filters apply to the employees of the company from which lines are copied.
        const Raw numbersSql{SelectedNumbersSql(*this, {Sql(u"ISYERI = %1", copy.source.company)})};
        const int count = CountEmployeesToCopy(month, copy, numbersSql);
        // Without a filter the run covers all employees, and what was typed this month can't be restored.
        const QString paidParts =
            RewritesPaidParts(month, copy.source) ? u" Bu ay ödenmiş olan puantaj da değişecek."_s : QString();
        if (count > 0 &&
            !Agrees(u"%1 personelin bu ayki puantajının yerine %2 işyerindeki %3 puantajı yazılacak.%4 Devam "
                    "edilsin mi?"_s.arg(QString::number(count), copy.source.company, copy.source.Caption(), paidParts)))
            return;
        // AllOf selects from the current company alone, so no other company is visited. An
        // employee must meet both conditions: numbersSql applies the filters in the source
        // company, and company.numbersSql keeps those who work in the current company this month.
        SelectedEmployees::AllOf(month).Together(run, [&](const CompanyRun& company) {
            CopyLines({run, month, {Sql(u"%1 AND SICILNO IN (%2)", numbersSql, company.numbersSql)}, company.queries},
                      copy);
        });
        // The job is started without a closing message, so the notes of the run have to be shown
        // here.
        ShowLines(run.Notes(), InformationMessage);
    };
    // The window stays open with its entries unless the run is reported as done.
    if (RunBatch(*this, {.logKind = PayrollLog, .doneText = BatchJob::NoClosingMessage}, copyLines) == BatchEnd::Done)
        Close();
}

#include "moc_puantaj_copy_frm.cpp"
