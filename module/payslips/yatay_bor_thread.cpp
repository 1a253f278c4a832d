/*
 * Builds a payroll register with a row for each accepted employee record and the columns that the
 * user selected, followed by totals and a summary. BuildReport passes each record to the
 * RegisterCompany of its company, and WriteEmployee writes the resulting employee and adds it to
 * totals_ and summary_. BeginList clears these sums and EndList prints them, so a list must be
 * ended before another begins. Work on the report book is queued with RunLater, which keeps it in
 * step with the rows being written. FinishReport finally fits the columns and spreads them over
 * the pages.
 */
#include "module/payslips/yatay_bor_thread.h"

#include "framework/foundation/messages.h"
#include "framework/reports/rapor_form.h"
#include "module/common/payroll_text.h"
#include "module/common/row_texts.h"
#include "module/common/file_text.h"
#include "module/common/payroll_settings.h"
#include "module/common/unchanged_payroll.h"
#include "module/payslips/list_reports.h"
#include "module/payslips/report_texts.h"

namespace {

// Numbers of texts for PayrollText. WriteCompanySummary adds 1 and 2 to the last one, so 14425 and
// 14426 must stay the texts that belong to it.
enum Caption {
    EmployeeNumber = 154,
    Address = 155,
    Ceiling = 222,
    SskNumber = 244,
    Total = 528,
    Title = 574,
    TaxOffice = 575,
    Period = 576,
    WithoutPremiumWomen = 14424,  // the next two are for men and for the disabled
};

constexpr int DraftLabelWidth = 30, DraftFigureWidth = 15;
constexpr YearMonth EndOfSavingsFund{2000, 6};
constexpr int EmployeesBetweenStatus = 250;

}  // namespace

TYatayBorThread::TYatayBorThread(TRaporForm& form, RegisterRules rules, RegisterLayout layout)
    : TListReportThread(form), rules_(rules), layout_(std::move(layout)) {}

void TYatayBorThread::BuildReport() {
    TXQuery SicilAyOtr(nullptr);
    // The alias gives both sources the same name, so that columns qualified with SICILAYOTR can be
    // found in either.
    OpenSelection(SicilAyOtr,
                  rules_.Fark ? u"select * from SICILAYOTR"_s : u"select * from SICILAYOTRBORDRO SICILAYOTR"_s, *RapFrm,
                  !layout_.kumuleSir);
    // A common list of several companies may be sorted by name, so that the company changes with each row. All
    // companies are therefore kept.
    std::map<QString, RegisterCompany> companies;
    // Null means that no list is open. Otherwise it points into the map, whose elements stay in
    // place when further companies are added.
    const RegisterCompany* last = nullptr;
    const UnchangedPayroll unchanged(SicilAyOtr);
    ForEachRow(SicilAyOtr, [&] {
        const QString code = Text(SicilAyOtr, u"ISYERI");
        const QString number = Text(SicilAyOtr, u"SICILNO");
        // A company is constructed only at its first record; later records find the same object
        // with all that it has gathered. isNew is therefore true once per code, which keeps a
        // skipped company from being named twice in the remark.
        const auto [known, isNew] = companies.try_emplace(code, code, rules_);
        RegisterCompany& company = known->second;
        if (company.IsInAnotherMonth()) {
            if (isNew) skippedCompanies_.append(code.trimmed());
            return;
        }
        if (!company.IncludesEmployee(number)) return;
        // The status changes at employees 0, 250, 500 and so on, and whenever the company differs
        // from that of the previous accepted record.
        if (KisisayGen % EmployeesBetweenStatus == 0 || &company != last) ShowStatus(WorkingOnText(number));
        // With kumuleSir, a change of company does not end the list, so that all companies share
        // one set of totals.
        if (last && &company != last && !layout_.kumuleSir) {
            EndList(*last);
            WriteEmptyRows(2);
            BreakPage();
            // Otherwise the name of the first company would be printed at the top of the others' pages.
            RunLater([this] { RapFrm->RaporBook->SetPrintTitles(u"A7:IV7"_s); });
            // Makes the next statement open a list for the new company, just as for the first one.
            last = nullptr;
        }
        if (!last) BeginList(company);
        last = &company;
        WriteEmployee(company.ProcessEmployee(SicilAyOtr));
    });
    // No record was accepted, so no list was begun and there are no totals to write.
    if (!last) return;
    EndList(*last);
    // KisisayGen counts over all lists, summary_ only over the last. After lists of 3 and 2
    // employees, 5 differs from 2 and the overall count is written; after a single list the two
    // agree and it would only repeat the summary.
    if (!layout_.KisiSayDok || KisisayGen == summary_.KisiSay) return;
    const QString all = u"Toplam Kişi Sayısı"_s;
    WriteFigure(RapFrm->Taslak ? PadRightBlanks(all, 25) + u": "_s : all, KisisayGen, zdstNone);
}

// Skipped companies take the place of the usual remark.
QString TYatayBorThread::Remark() const {
    if (skippedCompanies_.isEmpty()) return TListReportThread::Remark();
    return CompaniesInOtherMonthsText(skippedCompanies_);
}

void TYatayBorThread::BeginList(const RegisterCompany& company) {
    summary_ = {};
    totals_.assign(layout_.SeciliAlanlar.size(), 0);
    if (HeaderWanted()) WriteCompanyHeader(company.Row());
    std::vector<ReportColumn> titles;
    for (const TYatayBrdAlanTip kind : layout_.SeciliAlanlar) {
        const RegisterColumn& column = RegisterColumns()[kind];
        const int caption = kind != tSicNo ? column.textId : rules_.showsSskNumber ? SskNumber : EmployeeNumber;
        titles.push_back({PayrollText(caption), column.kind, column.kind != zdstNone});
    }
    // Queued ahead of the heading, so that SatirNo is still the row which the heading will take.
    // FitColumns needs these rows for each sheet.
    RunLater([this] { titleRows_[RapFrm->RaporBook->Sheet()].push_back(SatirNo); });
    WriteHeader(std::move(titles));
}

void TYatayBorThread::WriteCompanyHeader(const TDataSet& company) {
    const QString blank = u" "_s;
    const QString headquarters = Text(company, u"ISYERIMERKEZI");
    const QString web = Text(company, u"WEB");
    // Selects both the label and the column below, which must change together: the Mersis number
    // if there is one, otherwise the trade register number.
    const bool hasMersis = !Text(company, u"MERSISNO").isEmpty();
    // These five lines and the empty row after them put the column headings of a list that starts
    // in row 1 into row 7, the row that BuildReport repeats as A7:IV7. Adding or removing a line
    // means changing that range too.
    const std::pair<QString, QString> lines[] = {
        {PayrollText(Title), Text(company, u"UNVAN") + (web.isEmpty() ? QString() : u" ("_s + web + u')')},
        {PayrollText(Address), headquarters.isEmpty() ? AddressOf(company) : headquarters},
        {PayrollText(SskNumber),
         JoinedColumns(company,
                       {u"SSK_SEKTOR", u"SSK_MESLEK", u"SSK_SUBE", u"SSK_DOSYANO", u"SSK_IL", u"SSK_ILCE", u"SSK_NO"},
                       {})},
        {PayrollText(TaxOffice) + (hasMersis ? u"/Mersis No"_s : u"/Tic.Sic.No"_s),
         JoinedColumns(company, {u"V_DAIRE", u"V_HESAPNO", hasMersis ? u"MERSISNO" : u"TICARETSICNO"}, blank)},
        {PayrollText(Period), u"%1 / %2"_s.arg(rules_.period.month).arg(rules_.period.year)},
    };
    for (const auto& [label, value] : lines) {
        // Runs before the line is written and notes its row, because WrapLongNames must leave
        // these rows alone.
        RunLater([this] {
            RapFrm->KirilimSatiriHucresiYap(SatirNo, 2);
            headerRows_[RapFrm->RaporBook->Sheet()].push_back(SatirNo);
        });
        WriteOverflowingTitle({label + u" : "_s, value});
    }
    WriteEmptyRows(1);
}

void TYatayBorThread::WriteEmployee(const RegisterEmployee& employee) {
    Values values;
    for (const TYatayBrdAlanTip kind : layout_.SeciliAlanlar) {
        const RegisterColumn& column = RegisterColumns()[kind];
        Variant value = column.value(employee, employee.pj);
        // Each amount is rounded first, so that a total is the sum of the amounts above it.
        if (column.kind == zdstTutar) value = RoundAmount(value.ToDouble());
        // The value is appended only afterwards, so values.size() is still the index of this
        // column. With two decimals, two amounts of 10.004 count as 10.00 each and total 20.00,
        // not 20.01.
        if (column.kind != zdstNone) totals_[values.size()] += value.ToDouble();
        values.push_back(std::move(value));
    }
    WriteRow(std::move(values));
    if (layout_.SatirAtla && !RapFrm->Kumule) WriteEmptyRows(1);
    summary_.AccumulateCompanyTotals(employee, rules_);
    ++KisisayGen;
}

void TYatayBorThread::EndList(const RegisterCompany& company) {
    WriteCompanyTotals();
    if (HeaderWanted()) WriteCompanySummary(company.PremiumCeiling());
}

void TYatayBorThread::WriteCompanyTotals() {
    // Comes before the early return below, since the groups must be ended whether or not a company
    // total follows.
    EndGroups();
    // The groups that the user has chosen already have totals of their own.
    if (RapFrm->GetOrderSum(0) || RapFrm->GetOrderSum(1) || RapFrm->GetOrderSum(2)) return;
    // There is at least one value, because the label needs a place even if no column is selected.
    Values values(std::max<size_t>(totals_.size(), 1));
    values[0] = PayrollText(Total);
    for (size_t i = 0; i < totals_.size(); ++i)
        if (RegisterColumns()[layout_.SeciliAlanlar[i]].kind != zdstNone) values[i] = RoundAmount(totals_[i]);
    WriteSummary(std::move(values));
}

void TYatayBorThread::WriteCompanySummary(double ceiling) {
    const RegisterSummary& s = summary_;
    WriteEmptyRows(2);
    WriteAmount(u"SGK İŞVR.MAT."_s, s.sskisvrm);
    // The comparison is strict: May 2000 still gets this line, June 2000 does not.
    if (rules_.current < EndOfSavingsFund) WriteAmount(u"TOP.TAS.İŞVR."_s, s.tasisvr);
    WriteEmptyRows(1);
    WriteAmount(u"TOP.SGK İŞVR."_s, s.sskisvr);
    WriteAmount(u"TOP.SGK İŞÇİ"_s, s.sskisci, u"TOP.SGK İŞÇİ  "_s);
    WriteAmount(u"TOP.SGK PRİM"_s, s.sskisci + s.sskisvr);
    WriteAmount(u"TOP.İŞSİZLİK İŞVR."_s, s.topIsvrIssizlik);
    WriteAmount(u"TOP.İŞSİZLİK İŞÇİ"_s, s.topIsciIssizlik, u"TOP.İŞSİZLİK İŞÇİ  "_s);
    WriteAmount(u"TOP.İŞSİZLİK PRİM"_s, s.topIsvrIssizlik + s.topIsciIssizlik);
    WriteAmount(u"GENEL PRİM TOPLAMI"_s, s.sskisci + s.sskisvr + s.topIsvrIssizlik + s.topIsciIssizlik);
    WriteEmptyRows(1);
    WriteAmount(PayrollText(Ceiling), ceiling);
    if (layout_.MuhtasarBilgileriBasilsin) {
        const auto write = [this](const RegisterSummary::HeadCounts& heads, const QString& women, const QString& men,
                                  const QString& disabled) {
            WriteCount(women, heads.women);
            WriteCount(men, heads.men);
            WriteCount(disabled, heads.disabled);
        };
        write(s.minimumWage, u"ASGARİ ÜCRETLİ KADIN"_s, u"ASGARİ ÜCRETLİ ERKEK"_s, u"ASGARİ ÜCRETLİ ENGELLİ"_s);
        write(s.otherWage, u"DİĞER ÜCRETLİ KADIN"_s, u"DİĞER ÜCRETLİ ERKEK"_s, u"DİĞER ÜCRETLİ ENGELLİ"_s);
        write(s.withoutTax, u"GV MUAF/İSTİSNA ÜCRETLİ KADIN"_s, u"GV MUAF/İSTİSNA ÜCRETLİ ERKEK"_s,
              u"GV MUAF/İSTİSNA ENGELLİ"_s);
        write(s.withoutPremium, PayrollText(WithoutPremiumWomen), PayrollText(WithoutPremiumWomen + 1),
              PayrollText(WithoutPremiumWomen + 2));
    }
    if (layout_.KisiSayDok) WriteCount(u"KİŞİ SAYISI"_s, s.KisiSay, u"Kişi Sayısı"_s);
}

void TYatayBorThread::WriteAmount(const QString& label, double amount, const QString& draftLabel) {
    // The colon is added before padding, so label and colon together fill 30 places. WriteCount
    // pads first and adds the colon afterwards, which takes 33.
    const QString draft = PadRightBlanks((draftLabel.isEmpty() ? label : draftLabel) + u" : "_s, DraftLabelWidth);
    WriteFigure(RapFrm->Taslak ? draft : label, RoundAmount(amount), zdstTutar);
}

void TYatayBorThread::WriteCount(const QString& label, int count, const QString& draftLabel) {
    const QString draft = PadRightBlanks(draftLabel.isEmpty() ? label : draftLabel, DraftLabelWidth) + u" : "_s;
    WriteFigure(RapFrm->Taslak ? draft : label, count, zdstNone);
}

// In a draft, the label and its figure form a single text.
void TYatayBorThread::WriteFigure(const QString& text, const Variant& figure, TZDSType kind) {
    RunLater([this] { RapFrm->KirilimSatiriHucresiYap(SatirNo, 1); });
    if (RapFrm->Taslak)
        return WriteSummary({text + FormatAmountField(DraftFigureWidth, kind == zdstNone ? 0 : AmountDecimals(), false,
                                                      figure.ToDouble())});
    // The user may have put any column in second place, so the figure sets its own decimals.
    RunLater([this, figure, kind] {
        IRaporBook& book = *RapFrm->RaporBook;
        // The kind of column 2 is changed for this one cell and put back at once, so that later
        // rows keep the kind of the column that the user placed there.
        const TZDSType usual = RapFrm->GetZDSKolon(2);
        RapFrm->SetZDSKolon(2, kind);
        book.SetNumberRC(SatirNo, 2, figure.ToDouble());
        RapFrm->SetZDSKolon(2, usual);
        book.SetSelection(SatirNo, 2, SatirNo, 2);
        book.SetNumberFormat(kind == zdstNone || AmountDecimals() == 0 ? u"#,##0"_s : u"#,##0.00"_s);
    });
    // Follows the queued step above, which relies on SatirNo still being the row of this line.
    WriteSummary({text, Variant()});
}

void TYatayBorThread::WriteEmptyRows(int rows) {
    while (rows-- > 0) WriteTitle({});
}

// --- Fitting the report to the paper ---

void TYatayBorThread::FinishReport() {
    IRaporBook& book = *RapFrm->RaporBook;
    // Drafts, books that are not classic and empty reports get the general finish. Of these, only
    // a report with employees that is not a draft is spread over pages as well.
    if (RapFrm->Taslak || !book.IsClassic() || KisisayGen == 0) {
        TListReportThread::FinishReport();
        if (!RapFrm->Taslak && KisisayGen != 0) SpreadOverPages();
        return;
    }
    for (int sheet = 1; sheet <= book.NumSheets(); ++sheet) {
        book.SetSheet(sheet);
        // On later sheets, row 1 counts as a heading row besides those noted by BeginList. It must
        // be added before FitColumns reads the list.
        if (sheet > 1) titleRows_[sheet].push_back(1);
        FitColumns();
        SpreadOverPages();
    }
    RapFrm->RapFormat_Duzenlemesiz();
}

void TYatayBorThread::FitColumns() {
    IRaporBook& book = *RapFrm->RaporBook;
    if (book.LastCol() < 1) return;
    FitColumnsToFigures(*RapFrm, titleRows_[book.Sheet()]);
    // Room for nine and a half letters. Multiplying before halving keeps the half, which 19 / 2
    // would lose in whole numbers.
    constexpr int roomToSign = 19 * ColumnUnitsPerLetter / 2;
    for (int col = 1; col <= int(layout_.SeciliAlanlar.size()); ++col) {
        const TYatayBrdAlanTip kind = layout_.SeciliAlanlar[size_t(col - 1)];
        if (kind == tImza) book.SetColWidth(col, book.GetColWidth(col) + roomToSign);
        // Needs the width set by FitColumnsToFigures, as it acts only on a column that has become
        // too wide.
        if (kind == tAdi) WrapLongNames(col);
    }
}

// Limits the width of the name column and wraps long names, so that the column can be repeated on each page.
void TYatayBorThread::WrapLongNames(int col) {
    constexpr int letters = 36;
    IRaporBook& book = *RapFrm->RaporBook;
    if (book.GetColWidth(col) <= letters * ColumnUnitsPerLetter) return;
    book.SetColWidth(col, letters * ColumnUnitsPerLetter);
    for (int row = 1; row <= book.LastRow(); ++row) {
        // Company header lines run on over the neighbouring cells; wrapped, they would be squeezed
        // into the name column.
        const bool runsOn = std::ranges::count(headerRows_[book.Sheet()], row) > 0;
        // The limit is 36 * 3 / 4 = 27 characters, well below the width of 36, as wide letters can
        // fill the column sooner. A name of 26 is left as it is, one of 27 is set to wrap.
        if (runsOn || book.GetTextRC(row, col).size() < letters * 3 / 4) continue;
        book.SetSelection(row, col, row, col);
        // The alignments are read from the cell just selected and written back, so that only
        // wrapping changes.
        book.SetAlignment(book.HAlign(), true, qint16(book.VAlign()), 0);
    }
}

void TYatayBorThread::SpreadOverPages() {
    int namingColumnCount = 0;
    for (const TYatayBrdAlanTip kind : layout_.SeciliAlanlar) {
        // Counts the leading columns without figures, two at most, as the columns that name the
        // employee. Number, name, amount gives 2; name, amount, number gives 1; an amount in first
        // place gives 0.
        if (namingColumnCount == 2 || RegisterColumns()[kind].kind != zdstNone) break;
        ++namingColumnCount;
    }
    ::SpreadOverPages(*RapFrm->RaporBook, namingColumnCount);
}
