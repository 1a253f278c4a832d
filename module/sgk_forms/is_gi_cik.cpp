/*
 * Prints the lists of employees who entered or left in the current month as framed text pages. One
 * form serves both programs and gives the thread a single flag, which picks the captions, the row
 * layout, the foot and the date that counts. The thread first reads the whole selection into lists
 * of strings and then lays them out page by page. FillTextForm puts the strings into the runs of #
 * in reading order, so ReadRows and WriteListHeader must supply them in the order of the
 * templates.
 */
#include "module/sgk_forms/is_gi_cik.h"

#include "framework/controls/rehber_btn.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/data/sql.h"
#include "module/common/payroll_settings.h"
#include "module/common/payroll_text.h"
#include "module/payslips/list_reports.h"
#include "module/payslips/text_report_thread.h"
#include "module/sgk_forms/company_payroll.h"
#include "module/sgk_forms/form_texts.h"
#include "module/sgk_forms/selected_employees.h"
#include "platform/controls/standard.h"

#include "module/sgk_forms/is_gi_cik.form.inc"

namespace {

const ProgramForm<TF_IsGiCik> registration;

// Takes 42 values: title, subtitle, 13 boxes of the file number, company name, street, district
// with province, 23 boxes of the insurance number and the kind of work. Adding or removing a #
// here shifts the values after it unless WriteListHeader changes too.
constexpr QStringView Head =
    uR"(
ÚÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄ¿
³                                                                        İŞYERİNİN :         ÚÄÄÄÂÄÄÄ¿                            ³
³                                                                        İŞKOLU          (1) ³   ³   ³                            ³
³                                                                                            ÃÄÂÄÁÄÄÄÁÄÂÄÄÄÄÄÄÄÄÄÄÄÂÄÄÄ¿          ³
³ ###################################################################### BÖLGE MÜDÜRLÜĞÜ     ³S³MESLEK ³ DOSYA NO. ³İL ³          ³
³ ###################################################################### DOSYA NUMARASI  (2) ÃÄÅÄÂÄÂÄÂÄÅÄÂÄÂÄÂÄÂÄÂÄÅÄÂÄ´          ³
³                                                                                            ³#³#³#³#³#³#³#³#³#³#³#³#³#³          ³
³ İŞYERİNİN ÜNVANI : ##################################################                      ÀÄÁÄÁÄÁÄÁÄÁÄÁÄÁÄÁÄÁÄÁÄÁÄÁÄÙ          ³
³                                                                                                                                 ³
³ İŞYERİNİN ADRESİ : ##################################################                                                           ³
³                    ###########################################SOSYAL SİGORTALAR   ÚÄÂÄÂÄÂÄÂÄÂÄÂÄÂÄÂÄÂÄÂÄÂÄÂÄÂÄÂÄÂÄÂÄÂÄÂÄÂÄÂÄÂÄÂÄ³
³                                                               KURUM SİCİL NO. (3) ³#³#³#³#³#³#³#³#³#³#³#³#³#³#³#³#³#³#³#³#³#³#³#³
³                                                                                   ÀÄÁÄÁÄÁÄÁÄÁÄÁÄÁÄÁÄÁÄÁÄÁÄÁÄÁÄÁÄÁÄÁÄÁÄÁÄÁÄÁÄÁÄÁÄ³
³İŞYERİNDE YAPILAN ASIL İŞ : #####################################################################################################³
ÃÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄ´
³                                               İ     Ş     Ç     İ    N    İ     N                                               ³)";
constexpr QStringView EntryCaptions =
    uR"(
ÃÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÂÄÄÄÄÄÄÄÄÄÄÄÄÂÄÄÄÄÄÄÄÄÄÄÂÄÄÄÄÄÄÄÄÂÄÄÄÄÄÄÄÄÂÄÄÄÄÄÄÄÄÄÄÂÄÄÄÄÄÄÄÄÄÂÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄ´
³                                        ³            ³DOĞUM     ³CİNSİYET³GÖREV   ³İŞE GİRİŞ ³SOS.GÜV. ³                         ³
³          ADI SOYADI  (4)               ³BABA ADI (5)³TARİHİ (6)³E/K (7) ³KODU (8)³TARİHİ (9)³KODU (10)³S  İ  C  İ  L   N O (11) ³
ÃÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÅÄÄÄÄÄÄÄÄÄÄÄÄÅÄÄÄÄÄÄÄÄÄÄÅÄÄÄÄÄÄÄÄÅÄÄÄÄÄÄÄÄÅÄÄÄÄÄÄÄÄÄÄÅÄÄÄÄÄÄÄÄÄÅÄÂÄÂÄÂÄÂÄÂÄÂÄÂÄÂÄÂÄÂÄÂÄÂÄ´)";
// Three lines: an employee's row, the frame line below it, and the frame line below the page's last row.
constexpr QStringView EntryRow =
    uR"(
³########################################³############³##########³########³########³##########³    #    ³#³#³#³#³#³#³#³#³#³#³#³#³#³
ÃÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÅÄÄÄÄÄÄÄÄÄÄÄÄÅÄÄÄÄÄÄÄÄÄÄÅÄÄÄÄÄÄÄÄÅÄÄÄÄÄÄÄÄÅÄÄÄÄÄÄÄÄÄÄÅÄÄÄÄÄÄÄÄÄÅÄÅÄÅÄÅÄÅÄÅÄÅÄÅÄÅÄÅÄÅÄÅÄÅÄ´
ÃÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÁÄÄÄÄÄÄÄÄÄÄÄÄÁÄÄÄÄÄÄÄÄÄÄÁÄÄÄÄÄÄÄÄÁÄÄÄÄÄÄÄÄÁÄÄÄÄÄÄÄÄÄÄÁÄÄÄÄÄÄÄÄÄÁÄÁÄÁÄÁÄÁÄÁÄÁÄÁÄÁÄÁÄÁÄÁÄÁÄ´)";
// The legend for column (10) explains the 1 that ReadRows puts in each row.
constexpr QStringView EntryFoot =
    uR"(
³ (8) GÖREV KODU                         (10) SOSYAL GÜVENLİK KURULUŞ KODU      İŞVEREN VEYA İŞVEREN VEKİLİNİN :                  ³
³     İŞVEREN VEKİLİ .......... 1             SGK ................. 1           ÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄ                  ³
³     DİĞER İDARİ GÖREVLİLER .. 2             EMEKLİ SANDIĞI ...... 2           ADI SOYADI :                                      ³
³     GÜVENLİK GÖREVLİLERİ .... 3             BANKA VE DİĞERLERİ .. 3           TARİH      :                                      ³
³     DİĞERLERİ ............... 4             BAĞ-KUR ............. 4           İMZA       :                                      ³)";
// An exit row takes 19 values, one fewer than an entry row: exit date and reason stand in place of
// gender, job code and entry date. That is why the last columns are numbered (9) and (10) here,
// but (10) and (11) in the entry list.
constexpr QStringView ExitCaptions =
    uR"(
ÃÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÂÄÄÄÄÄÄÄÄÄÄÄÄÂÄÄÄÄÄÄÄÄÄÄÂÄÄÄÄÄÄÄÄÄÄÄÂÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÂÄÄÄÄÄÄÄÄÂÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄ´
³                                   ³            ³DOĞUM     ³İŞTEN ÇIKIŞ³     İŞTEN ÇIKIŞ      ³SOS.GÜV.³                         ³
³          ADI SOYADI  (4)          ³BABA ADI (5)³TARİHİ (6)³ TARİHİ (7)³      NEDENİ (8)      ³KODU (9)³S  İ  C  İ  L   N O (10) ³
ÃÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÅÄÄÄÄÄÄÄÄÄÄÄÄÅÄÄÄÄÄÄÄÄÄÄÅÄÄÄÄÄÄÄÄÄÄÄÅÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÅÄÄÄÄÄÄÄÄÅÄÂÄÂÄÂÄÂÄÂÄÂÄÂÄÂÄÂÄÂÄÂÄÂÄ´)";
// Three lines: an employee's row, the frame line below it, and the frame line below the page's last row.
constexpr QStringView ExitRow =
    uR"(
³###################################³############³##########³###########³######################³   #    ³#³#³#³#³#³#³#³#³#³#³#³#³#³
ÃÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÅÄÄÄÄÄÄÄÄÄÄÄÄÅÄÄÄÄÄÄÄÄÄÄÅÄÄÄÄÄÄÄÄÄÄÄÅÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÅÄÄÄÄÄÄÄÄÅÄÅÄÅÄÅÄÅÄÅÄÅÄÅÄÅÄÅÄÅÄÅÄÅÄ´
ÃÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÁÄÄÄÄÄÄÄÄÄÄÄÄÁÄÄÄÄÄÄÄÄÄÄÁÄÄÄÄÄÄÄÄÄÄÄÁÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÁÄÄÄÄÄÄÄÄÁÄÁÄÁÄÁÄÁÄÁÄÁÄÁÄÁÄÁÄÁÄÁÄÁÄ´)";
constexpr QStringView ExitFoot =
    uR"(
³ (9) SOSYAL GÜVENLİK KURULUŞ KODU                                              İŞVEREN VEYA İŞVEREN VEKİLİNİN :                  ³
³     SGK ..................... 1                                               ÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄ                  ³
³     EMEKLİ SANDIĞI .......... 2                                               ADI SOYADI :                                      ³
³     BANKA VE DİĞERLERİ ...... 3                                               TARİH      :                                      ³
³     BAĞÄKUR ................. 4                                               İMZA       :                                      ³)";
constexpr QStringView End =
    uR"(
³                                                                                                                                 ³
³ DİKKAT : FORMU DOLDURMADAN ÖNCE ARKADAKİ AÇIKLAMALARI MUTLAKA OKUYUNUZ.                                                         ³
ÀÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÙ)";

// Program 178 lists entries; with another program number the form lists exits.
constexpr int EntryList = 178, RowsOfPage = 14;

class TRISGiCikT : public TTextReportThread {
public:
    TRISGiCikT(TRaporForm& form, bool listsEntries) : TTextReportThread(form), listsEntries_(listsEntries) {}

private:
    // Prints pages of fixed height. With 20 employees the loop runs for first = 0 and first = 14,
    // and the second page has 6 filled rows and 8 empty ones. Without employees no page is begun.
    void BuildReport() override {
        UseFrames();
        CompanyPayroll payroll(CurrentCompany());
        const QList<QStringList> rows = ReadRows(payroll);
        for (qsizetype first = 0; first < rows.size() && !Terminated(); first += RowsOfPage) {
            BreakPage();
            WriteListHeader(payroll.Row());
            for (qsizetype i = 0; i < RowsOfPage; ++i) {
                // Past the end, value() returns an empty list instead of failing, so the last page
                // still gets all its rows.
                const QStringList lines = FillTextForm(listsEntries_ ? EntryRow : ExitRow, rows.value(first + i));
                // Rows 0 to 12 are followed by the frame line with crossings. Row 13 gets the
                // closing line, because the foot comes directly below it.
                WriteLines({lines[0], lines[i < RowsOfPage - 1 ? 1 : 2]});
            }
            WriteLines(FillTextForm(listsEntries_ ? EntryFoot : ExitFoot) + FillTextForm(End));
        }
    }

    // Builds the values of one line for each selected employee who has an entry or exit in the
    // month; the others are left out, so the list can be shorter than the selection. The values
    // end with the 13 boxes of the insurance number.
    QList<QStringList> ReadRows(CompanyPayroll& payroll) {
        constexpr int numberWidth = 15, numberBoxes = 13;
        // Both tables must be read before the loop, because ExitReasonText looks up the codes of
        // each exit in them.
        ministryReasons_ = ReadCodeNames(u"CALCIKNEDEN"_s);
        reasons_ = ReadCodeNames(u"CIKNEDEN"_s);
        QList<QStringList> rows;
        TXQuery cards(nullptr);
        SelectionOf(*RapFrm).Open(cards, EmployeeCardsSql());
        for (const TXQuery& card : Rows(cards)) {
            const Employments& works = payroll.EmploymentsOf(Text(card, u"SICILNO"));
            const auto work = listsEntries_ ? works.LastEntryIn(payroll.month) : works.LastExitIn(payroll.month);
            if (!work) continue;
            QStringList row = {NameOf(card), Text(card, u"BABAADI"), DateText(card, u"DOG_TARIH")};
            if (listsEntries_)
                row << Text(card, u"CINSIYET") << Text(card, u"GOREV_KODU") << DateText(work->entry);
            else
                row << DateText(work->exit) << ExitReasonText(*work);
            // Aligns the number to the right of its boxes. A number of 7 digits is padded to 15
            // characters, of which the last 13 are kept: 6 blanks and the 7 digits. A number of 15
            // characters loses its first two.
            const QString number = Text(card, u"SSK_NO").trimmed().rightJustified(numberWidth).right(numberBoxes);
            rows.append(row << u"1"_s << LettersForBoxes(number, numberBoxes));
        }
        return rows;
    }

    // Prefers the ministry's code, then the other reason code, then the text stored with the
    // employment. The first code that isn't blank decides: if its table doesn't contain it, the
    // result is empty and the later sources aren't tried.
    QString ExitReasonText(const Employment& left) const {
        if (const QString code = left.ministryCode.trimmed(); !code.isEmpty()) return ministryReasons_.value(code);
        if (const QString code = left.reasonCode.trimmed(); !code.isEmpty()) return reasons_.value(code);
        return left.reason;
    }

    void WriteListHeader(const TDataSet& company) {
        constexpr int fileBoxes = 13, numberBoxes = 23;
        QStringList values;
        if (listsEntries_)
            values << u"EK - 1  İ Ş Ç İ   G İ R İ Ş   B İ L D İ R İ M   L İ S T E S İ"_s
                   << u"(YENİ İŞE ALINAN İŞÇİLERİN BİLDİRİMİ İÇİN)"_s;
        else
            values << u"EK - 2  İ Ş Ç İ   Ç I K I Ş   B İ L D İ R İ M   L İ S T E S İ"_s
                   << u"(HİZMET AKTI SONA EREN İŞÇİLERİN BİLDİRİMİ İÇİN KULLANILACAK)"_s;
        // The file number starts in the first box, but the workplace number is aligned to the
        // right: one of 21 characters leaves the first two of the 23 boxes blank. LettersForBoxes
        // returns a fixed count of strings, so short numbers don't shift the values after them.
        values << LettersForBoxes(Text(company, u"BOLGE_SSK"), fileBoxes) << Text(company, u"UNVAN")
               << StreetOf(company) << JoinedColumns(company, {u"ILCE", u"IL"})
               << LettersForBoxes(WorkplaceNumberAsStored(company).rightJustified(numberBoxes), numberBoxes)
               << Text(company, u"YAPILAN_IS");
        WriteLines(FillTextForm(Head, values) + FillTextForm(listsEntries_ ? EntryCaptions : ExitCaptions));
    }

    const bool listsEntries_;
    QHash<QString, QString> ministryReasons_, reasons_;
};

}  // namespace

void TF_IsGiCik::FormCreate(TObject* Sender) {
    constexpr int entriesText = 1137, exitsText = 1138;
    TZuvuOnSorguFormEk2::FormCreate(Sender);
    SetCaption(PayrollText(ZelPrgNo() == EntryList ? entriesText : exitsText));
}

// The program number is read here and passed on as a flag, so the thread doesn't need this form to
// know which list to print.
void TF_IsGiCik::RaporBtn1Click(TObject* Sender) {
    TZuvuOnSorguFormEk2::RaporBtn1Click(Sender);
    TRaporForm& report = CreateTextFormReport(*this);
    TRaporThread::Run<TRISGiCikT>(report, ZelPrgNo() == EntryList);
}

#include "moc_is_gi_cik.cpp"
