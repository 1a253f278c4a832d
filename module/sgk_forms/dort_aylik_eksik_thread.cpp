/*
 * Writes the missing days of a range of months as a framed text form. BuildReport reads the past
 * months first and then the current one, and passes every employee to List, which leaves out those
 * without missing days. List, PrintFormLine and FillFormPage share the line counter Sira, which
 * tells where a page begins and ends. A change of month or company starts a new form, so rows of
 * the same month and company have to follow each other.
 */
#include "module/sgk_forms/dort_aylik_eksik_thread.h"

#include "framework/data/sql.h"
#include "module/payslips/list_reports.h"
#include "module/sgk_forms/form_texts.h"
#include "platform/runtime/rounding.h"

namespace {

// The five fields are, in reading order, the company's title, the year, the month's name, the
// workplace number and the page number.
constexpr QStringView Head =
    uR"(
ÚÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄ¿
³                                                                                    BİLGİ FORMU                                                                                     ³
³ İŞVERENİN ADI SOYADI VEYA ÜNVANI : ###########################################################################################################Ait Olduğu Yıl : #### Ay :###########³
³ İŞYERİNİN SİCİL NUMARASI : ################################################################################################################################### Sayfa : ############³
ÃÄÄÄÄÄÄÂÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄ´
³      ³                                                                             SİGORTALININ                                                                                    ³
³      ÃÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÂÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÂÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÂÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÂÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÂÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄ´
³ SIRA ³       SİGORTA SİCİL       ³                  ADI  SOYADI                              ³  PRİME ESAS   ³ EKSİK BİLDİRİLEN ³       EKSİK BİLDİRME    ³     DEĞERLENDİRME      ³
³  NO  ³         NUMARASI          ³                                                           ³ GÜNLÜK KAZANÇ ³    GÜN SAYISI    ³           NEDENİ        ³        SONUCU          ³)";
// Six fields: the line number that PrintFormLine puts in front, then the five values from List.
// The last column has no field and stays empty.
constexpr QStringView Line =
    uR"(
ÃÄÄÄÄÄÄÅÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÅÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÅÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÅÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÅÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÅÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄ´
³ #### ³ ######################### ³ ######################################################### ³###############³        ######### ³#########################³                        ³)";
constexpr QStringView Foot =
    uR"(
ÀÄÄÄÄÄÄÁÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÁÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÁÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÁÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÁÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÁÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÙ
Bilgi Formuna: İlişkin olduğu ay içinde (30) günden az çalışan süreleri kanıtlayan belgelerin aslı veya tastikli fotokopileri eklenecektir.                                           )";

constexpr int LinesOfPage = 25, FullMonth = 30;

}  // namespace

void TdortaylikEksikThread::BuildReport() {
    UseFrames();
    CompanyPayrolls payrolls;
    TXQuery rows(nullptr);
    OpenPastMonths(rows, SelectionOf(*RapFrm), range_);
    // For past months the days and the base come with the row itself, while for the current month
    // they are taken from the payroll record below.
    for (const TXQuery& row : Rows(rows))
        List(payrolls.Of(row), {range_.year, Count(row, u"KARTAY")}, row, Amount(row, u"TOPGUN"),
             Amount(row, u"TOPMAT"));

    OpenCurrentMonth(rows, SelectionOf(*RapFrm), range_);
    const UnchangedPayroll unchanged(rows);
    for (const TXQuery& row : Rows(rows)) {
        // A stopped run ends here without filling up its last page.
        if (Terminated()) return;
        CompanyPayroll& payroll = payrolls.Of(row);
        const puantaj_record Pj = payroll.Of(Text(row, u"SICILNO"));
        List(payroll, payroll.month, row, Pj.ssk_norm_gun + Pj.ssk_izin_gun, Pj.ssk_isvr_mat_hes);
    }
    // The last form has no successor in List that would complete its page, so it is done here.
    FillFormPage();
}

// Prints one employee's line if he has missing days, and starts a new form or page before it when
// needed.
void TdortaylikEksikThread::List(CompanyPayroll& payroll, YearMonth month, const TDataSet& employee, double days,
                                 double base) {
    constexpr int amountWidth = 15, nameWidth = 28;
    // EmploymentsOf returns a value; binding it to a const reference keeps it alive until the end
    // of the method.
    const Employments& works = payroll.EmploymentsOf(Text(employee, u"SICILNO"));
    // With 20 days employed and 17 declared, 3 are missing. Half a day rounds to the even number,
    // so 0.5 becomes 0 and is not listed.
    const qint64 missing = RoundHalfEven(DaysEmployedInMonth(works, month) - days);
    // Whoever has 30 declared days is complete, even if a month of 31 days would leave a
    // difference of one.
    if (days >= FullMonth || missing <= 0) return;
    if (const CompanyMonth now{month, payroll.month.company}; now != listed_) {
        // The old page must be filled up while Sira still counts its lines; after the reset its
        // foot would never be written.
        FillFormPage();
        Sira = 0;
        listed_ = now;
    }
    // The heading is written only when a line is about to follow, so no page has a heading alone.
    // Sira 0 gives page 1 and Sira 25 gives page 2.
    if (Sira % LinesOfPage == 0) {
        const TDataSet& company = payroll.Row();
        BreakPage();
        WriteLines(
            FillTextForm(Head, {Text(company, u"UNVAN"), QString::number(month.year), PlainMonthName(month.month),
                                WorkplaceNumberAsStored(company), QString::number(Sira / LinesOfPage + 1)}));
    }
    // Each part of the name is cut to 28 letters, at most 57 with the blank. The daily amount is 0
    // when no days were declared, which avoids a division by zero. Of the notes on entry and exit
    // only the first is printed.
    PrintFormLine({Text(employee, u"SSKNO"),
                   Text(employee, u"ADI").left(nameWidth) + u' ' + Text(employee, u"SOYADI").left(nameWidth),
                   PaddedAmount(amountWidth, days > 0 ? base / days : 0), QString::number(missing),
                   EntryAndExitNotes(works, month.FirstDay(), month.LastDay()).value(0)});
}

// Numbers run on over the pages of a form, so the second page begins with 26. Every 25th line
// closes its page with the foot. An empty list gives a line with only its number.
void TdortaylikEksikThread::PrintFormLine(QStringList values) {
    values.prepend(QString::number(++Sira));
    WriteLines(FillTextForm(Line, values));
    if (Sira % LinesOfPage == 0) WriteLines(FillTextForm(Foot));
}

// With 27 lines printed this adds 28 to 50, and the last of them writes the foot. If the page is
// just full or nothing has been printed, it does nothing.
void TdortaylikEksikThread::FillFormPage() {
    while (Sira % LinesOfPage != 0) PrintFormLine({});
}
