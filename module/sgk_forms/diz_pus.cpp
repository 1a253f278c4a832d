/*
 * Prints a text form with two halves side by side: employees insured for the first time on the
 * left, those insured before on the right. The form limits the selection to entries in the
 * company's current period and starts the report thread. The thread first divides all selected
 * cards into two lists, and only then writes pages, since line n of both halves is printed
 * together. Pages go on until the longer list is used up.
 */
#include "module/sgk_forms/diz_pus.h"

#include "framework/controls/rehber_btn.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/data/sql.h"
#include "module/common/payroll_settings.h"
#include "module/payslips/list_reports.h"
#include "module/payslips/report_texts.h"
#include "module/payslips/text_report_thread.h"
#include "module/sgk_forms/company_payroll.h"
#include "module/sgk_forms/form_texts.h"
#include "module/sgk_forms/selected_employees.h"
#include "platform/controls/standard.h"

#include "module/sgk_forms/diz_pus.form.inc"

namespace {

const ProgramForm<TF_DizPus> registration;

// Each run of # is a field, filled in reading order from the list that WriteHead builds. The
// single # signs are boxes for one letter each. Moving a field here means moving its value there
// too.
constexpr QStringView Head =
    uR"(
ÚÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄ¿
³                 İ Ş E    G İ R İ Ş    B İ L D İ R G E L E R İ                                Sayfa No. .....................    ³
³                                                                                                                                 ³
³                          D İ Z İ    P U S U L A S I                                          Ek : ............. Bildirge (x)    ³
ÃÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄ´
³ İŞYERİNİN                                                                             İşyeri Sicil No. :                        ³
³  ünvanı : ######################################################################ÚÄÂÄÄÄÄÄÄÄÂÄÄÄÂÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÂÄÄÄÄÄÂÄÄÄÄÄÂÄÄÄÄÄ´
³                                                                                 ³M³İş kolu³   ³   Sıra no.    ³ İl. ³ İlç ³ K.K ³
³  Adresi : ######################################################################ÃÄÅÄÂÄÂÄÂÄÅÄÂÄÅÄÂÄÂÄÂÄÂÄÂÄÂÄÂÄÅÄÂÄÂÄÅÄÂÄÂÄÅÄÂÄÂÄ´
³           ######################################################################³#³#³#³#³#³#³#³#³#³#³#³#³#³#³#³#³#³ ³#³#³ ³#³#³ ³
³           ######################################################################ÀÄÁÄÁÄÁÄÁÄÁÄÁÄÁÄÁÄÁÄÁÄÁÄÁÄÁÄÁÄÁÄÁÄÁÄÁÄÁÄÁÄÁÄÁÄÁÄ´
ÃÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÂÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄ´
³            Sigortalı ise  İ L K  defa girenler                 ³            Sigortalı ise  T E K R A R  girenler                ³
ÃÄÄÄÄÄÄÂÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÂÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÅÄÄÄÄÄÄÂÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÂÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄ´
³ Sıra ³    Sigorta    ³               Adı Soyadı                ³ Sıra ³    Sigorta    ³               Adı Soyadı                ³
³ No.  ³   Sicil No.   ³                                         ³ No.  ³   Sicil No.   ³                                         ³
ÃÄÄÄÄÄÄÅÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÅÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÅÄÄÄÄÄÄÅÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÅÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄ´)";
// Six fields: number, insurance number and name for the left half, then the same three for the
// right.
constexpr QStringView Line =
    uR"(
³######³###############³#########################################³######³###############³#########################################³)";
// Has no # fields, so it is written without values.
constexpr QStringView Foot =
    uR"(
ÃÄÄÄÄÄÄÁÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÁÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÁÄÄÄÄÄÄÁÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÁÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄ´
³                                                                                                                                 ³
³ Bildirgenin Sosyal Sigortalar Kurumunca alındığı :                                       ..../..../......                       ³
³ Tarih : ..../..../19...... No : ................                                    İşverenin imzası ve varsa                   ³
³ .......................... Şubesi Müdürlüğü                                              mühür ve kaşesi                        ³
³                                                                                                                                 ³
ÃÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄ´
³              (x) İLK girenler için üçer, TEKRAR girenler için birer nüsha bildirge eklenecektir.                                ³
ÀÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÙ)";

// Counts the lines of one half, so a page has room for 40 employees.
constexpr int LinesOfPage = 20;

// Builds the report from the selection made on the form that started it.
class TDiziPusT : public TTextReportThread {
    using TTextReportThread::TTextReportThread;

    void BuildReport() override {
        UseFrames();
        QList<QStringList> firstTime, again;
        TXQuery entries(nullptr);
        SelectionOf(*RapFrm).Open(entries, EmployeeCardsSql());
        for (const TXQuery& card : Rows(entries)) {
            // The insurance number alone decides the half in which an employee is listed.
            QList<QStringList>& half = WasInsuredBefore(Text(card, u"SSK_NO")) ? again : firstTime;
            // The number is taken from the size before the append and starts again on each page:
            // sizes 0 to 19 give 1 to 20, and size 20 gives 1 again. The two halves are numbered
            // independently.
            half.append({QString::number(half.size() % LinesOfPage + 1), TrimLeadingBlanks(Text(card, u"SSK_NO")),
                         NameOf(card)});
        }
        const CompanyPayroll payroll(CurrentCompany());
        // Stands in for an employee when one half is shorter than the other. It must have three
        // texts, or the values of the right half would slide into the fields of the left.
        const QStringList nobody(3, QString());
        // With 25 first-time and 5 repeated entries this makes two pages, the second with an empty
        // right half. If both lists are empty, no page is written. A stop request is seen only
        // between pages, so a page once begun gets its foot.
        for (qsizetype first = 0; first < std::max(firstTime.size(), again.size()) && !Terminated();
             first += LinesOfPage) {
            BreakPage();
            WriteHead(payroll.Row());
            // Runs through all 20 lines even past the end of both lists, so that the frame keeps
            // its full height.
            for (qsizetype i = first; i < first + LinesOfPage; ++i)
                WriteLines(FillTextForm(Line, firstTime.value(i, nobody) + again.value(i, nobody)));
            WriteLines(FillTextForm(Foot));
        }
    }

    // Writes the heading with the company's name, address and workplace number, the number spread
    // over boxes.
    void WriteHead(const TDataSet& company) {
        const auto boxes = [&](QStringView column, int count) { return LettersForBoxes(Text(company, column), count); };
        QStringList values = {Text(company, u"UNVAN"), JoinedColumns(company, {u"CADDE", u"SOKAK"}),
                              Text(company, u"KAPINO")};
        // The boxes stand on the same line as the door number and above the line with district and
        // province, so their letters come between the two in the list. Every box needs its own
        // element; a wrong count would shift all values after it.
        values << boxes(u"SSK_SEKTOR", 1) << boxes(u"SSK_MESLEK", 4) << boxes(u"SSK_SUBE", 2)
               << boxes(u"SSK_DOSYANO", 8) << ProvinceLettersForBoxes(company) << boxes(u"SSK_ILCE", 2)
               << boxes(u"SSK_NO", 2) << JoinedColumns(company, {u"ILCE", u"IL"});
        WriteLines(FillTextForm(Head, values));
    }
};

}  // namespace

// Sets the entry date restriction each time the form is shown, so it follows the period of the
// current company.
void TF_DizPus::FormShow(TObject* Sender) {
    constexpr int entryDate = 13, entryDateText = 593;
    TZuvuOnSorguFormEk2::FormShow(Sender);
    Baslik->SetText({});
    // These are the two operands of the IsBetween condition below. SQL's BETWEEN includes both
    // ends, so entries on the first and last day of the period count.
    const QString month = Sql(u"%1 AND %2", SqlDate(FirstDayOfPeriod(*sirket)), SqlDate(LastDayOfPeriod(*sirket)));
    Rapor_bazinda_kisitlar[0] = {entryDate, IsBetween, month, true, true, entryDateText};
}

void TF_DizPus::RaporBtn1Click(TObject* Sender) {
    TZuvuOnSorguFormEk2::RaporBtn1Click(Sender);
    TRaporForm& report = CreateTextFormReport(*this);
    // The thread reads the selection through the report created above, so that must exist before
    // it starts.
    TRaporThread::Run<TDiziPusT>(report);
}

#include "moc_diz_pus.cpp"
