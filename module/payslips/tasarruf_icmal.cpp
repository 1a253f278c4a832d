/*
 * Prints the monthly savings that KARTX holds for one employee, two years side by side on a page,
 * with the sum of the earlier years carried forward. The form gathers reason, date and employee
 * number; its print button copies them into a report thread and closes the form. The thread groups
 * the rows by year, pads the list to an even number of years and writes head, twelve months and
 * foot for one pair after another. The pages are templates whose runs of # are filled in order, so
 * a template and its list of values must change together.
 */
#include "module/payslips/tasarruf_icmal.h"

#include "framework/controls/rehber_btn.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/controls/zel_mask_edit.h"
#include "framework/data/sql.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/number_words.h"
#include "framework/reports/rapor_form.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_settings.h"
#include "module/common/row_dates.h"
#include "module/payslips/list_reports.h"
#include "module/payslips/report_texts.h"
#include "module/payslips/text_report_thread.h"
#include "module/shell/payroll_lookups.h"
#include "module/shell/program_table.h"
#include "platform/controls/standard.h"
#include "platform/runtime/clock.h"

#include "module/payslips/tasarruf_icmal.form.inc"

namespace {

const ProgramForm<TF_TKSIcB> registration;

// Holds 14 fields, for which WriteHead passes 14 values in the order the runs of # stand here, row
// by row from left to right. The page number therefore comes second, on the row of the first
// field. A frame character splits place and date of birth into two fields. With 25 rows here, 12
// times 2 rows for the months and 14 in the foot, a page has 63 rows.
constexpr QStringView Head =
    uR"(
ÚÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄ¿
³                             3417 SAYILI KANUNA GORE YAPILAN TASARRUF KESINTISI SAHIS ICMAL BORDROSU                             ³
ÃÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄ´
³                                      ÚÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄ¿                                   ÚÄÄÄÄÄ¿      ³
³ TASARRUFU TESVIK ISYERI SICIL NO   : ³#########################################³                       SAYFA NO :  ³#####³      ³
³                                      ÃÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄ´                                   ÀÄÄÄÄÄÙ      ³
³ TASARRUFU TESVIK PERSONEL HESAP NO : ³#########################################³                                                ³
³                                      ÀÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÙ                                                ³
³                                      ÚÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄ¿                                                      ³
³ TASARRUF SAHIBININ ADI             : ³###################################³                                                      ³
³                                      ÃÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄ´                                                      ³
³                 SOYADI             : ³###################################³                                                      ³
³                                      ÃÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄ´                                                      ³
³               BABA ADI             : ³###################################³                                                      ³
³                                      ÃÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄ´                                                      ³
³   DOGUM YERI VE TARIHI             : ³#################Ä#################³                                                      ³
³                                      ÀÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÙ    ISYERI VEYA KURUM                                 ³
³ TASARRUF KESINTISININ GERI ODEME            OLUM         EMEKLILIK               DEGISIKLIGI          ISYERI KAPANMASI          ³
³ VEYA BORDRONUN DUZENLENME NEDENI   :         ÚÄ¿            ÚÄ¿                      ÚÄ¿                   ÚÄ¿                  ³
³                                              ³#³            ³#³                      ³#³                   ³#³                  ³
³                                              ÀÄÙ            ÀÄÙ                      ÀÄÙ                   ÀÄÙ                  ³
³ÚÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÂÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄ¿ ÚÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÂÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄ¿³
³³KESINTININ AIT OLDUGU YIL:####³    TASARRUFUN YATIRILDIGI     ³ ³KESINTININ AIT OLDUGU YIL:####³    TASARRUFUN YATIRILDIGI     ³³
³ÃÄÄÄÄÄÄÄÄÄÄÄÄÄÂÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÅÄÄÄÄÄÄÄÄÄÄÂÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄ´ ÃÄÄÄÄÄÄÄÄÄÄÄÄÄÂÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÅÄÄÄÄÄÄÄÄÄÄÂÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄ´³
³³  AYLAR      ³ TASARRUF TUTAR ³  TARIHI  ³    BANKA SUBESI    ³ ³  AYLAR      ³ TASARRUF TUTAR ³  TARIHI  ³    BANKA SUBESI    ³³)";
// One month of both years: four fields for the left half, then four for the right. The rule above
// the figures is part of it, so nothing has to be written between two months.
constexpr QStringView MonthRow =
    uR"(
³ÃÄÄÄÄÄÄÄÄÄÄÄÄÄÅÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÅÄÄÄÄÄÄÄÄÄÄÅÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄ´ ÃÄÄÄÄÄÄÄÄÄÄÄÄÄÅÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÅÄÄÄÄÄÄÄÄÄÄÅÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄ´³
³³#############³################³##########³####################³ ³#############³################³##########³####################³³)";
// Holds ten fields. The date stands on the row between the year sums and the earlier sums, which
// makes it the third value in WriteFoot.
constexpr QStringView Foot =
    uR"(
³ÃÄÄÄÄÄÄÄÄÄÄÄÄÄÅÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÅÄÄÄÄÄÄÄÄÄÄÁÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÙ ÃÄÄÄÄÄÄÄÄÄÄÄÄÄÅÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÅÄÄÄÄÄÄÄÄÄÄÁÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÙ³
³³YIL TOPLAMI  ³################³ Kurum (Isyeri) Kayit.uygundur   ³YIL TOPLAMI  ³################³                                ³
³ÃÄÄÄÄÄÄÄÄÄÄÄÄÄÅÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄ´      #####################      ÃÄÄÄÄÄÄÄÄÄÄÄÄÄÅÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄ´                                ³
³³ONCEKI YILLAR³################³       Daire Amiri               ³ONCEKI YILLAR³################³                                ³
³ÃÄÄÄÄÄÄÄÄÄÄÄÄÄÅÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄ´        (Isveren)                ÃÄÄÄÄÄÄÄÄÄÄÄÄÄÅÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄ´                                ³
³³GENEL TOPLAM ³################³     (IsimÄImzaÄMuhur)           ³GENEL TOPLAM ³################³                                ³
³ÀÄÄÄÄÄÄÄÄÄÄÄÄÄÁÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÙ                                 ÃÄÄÄÄÄÄÄÄÄÄÄÄÄÅÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÁÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄ¿³
³ TASARRUF SAHIBININ ADRESI : ####################################³GENEL TOPLAM ³################################################³³
³                                                                 ³(Yazi ile)   ³################################################³³
³                                                                 ÀÄÄÄÄÄÄÄÄÄÄÄÄÄÁÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÙ³
³ Muhteviyati itibariyle yalnis veya yaniltici belge tanzim eden Isveren ve Isyeri Yetkilisi ile (Daire Amiri ve Tahakkuk Memuru) ³
³ bu belgeyi bilerek kullanan veya belgede tahrifat yapanlar hakkinda "Turk Ceza Kanunu" nun ilgili hukumleri uyarinca islem      ³
³ yapilacaktir.                                                                                                                   ³
ÀÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÙ)";

// An amount field has 16 places, so a width of 15 keeps one blank before the frame: 100,00 gets
// nine blanks in front and one behind. WordsWidth must equal the length of the two fields for the
// total in words, because WriteFoot splits the text there.
constexpr int AmountWidth = 15, WordsWidth = 48;

QString DateIn(const TDataSet& row, QStringView column) { return DateText(StoredDate(row, column)); }

// The savings of one year, which fill half a page.
struct SavingsYear {
    // A month without a row in KARTX keeps these defaults: amount 0, no date and no bank.
    struct Month {
        double amount = 0;
        QString date, bank;
    };
    // The query takes years above 0, so 0 marks the empty year that fills up the last page. The
    // head prints it as 0.
    int year = 0;
    // January is at index 0, so month m is found at m - 1.
    std::array<Month, 12> months;
    double total = 0;
};

// Keeps its own copies of what the clerk entered, because the form closes right after the thread
// has been started.
class TKartRap : public TTextReportThread {
public:
    TKartRap(TRaporForm& form, int reason, QString date, QString employee, QString company)
        : TTextReportThread(form),
          X_Neden(reason),
          X_tarih(std::move(date)),
          X_sicilno(std::move(employee)),
          x_isyeri(std::move(company)) {}

private:
    // Without rows in KARTX the list of years is empty, the loop does not run and no page is
    // written.
    void BuildReport() override {
        UseFrames();
        TXQuery Sicil(nullptr);
        Sicil.RecSQL(Sql(u"SELECT * FROM SICIL WHERE ISYERI = %1 AND SICILNO = %2", x_isyeri, X_sicilno));
        std::vector<SavingsYear> years = ReadYears();
        // The loop reads years[i + 1], which would lie past the end if the count were odd. Three
        // years become four, the last with year 0 and no amounts.
        if (years.size() % 2) years.emplace_back();
        double earlier = 0;
        // A request to stop takes effect between two pages; a page once begun is written to its
        // end.
        for (size_t i = 0; i < years.size() && !Terminated(); i += 2) {
            const SavingsYear &left = years[i], &right = years[i + 1];
            WriteHead(Sicil, int(i / 2) + 1, left.year, right.year);
            WriteMonths(left, right);
            WriteFoot(Text(Sicil, u"ADRES"), earlier, left.total, right.total);
            BreakPage();
            // Must follow WriteFoot, which adds both years to the earlier sum itself. With 1,200
            // and 2,400 on the first page, the second starts from 3,600.
            earlier += left.total + right.total;
        }
    }

    // Builds the years in one pass over the sorted rows. A year without rows gets no entry, so
    // 1997 and 1999 can stand side by side.
    std::vector<SavingsYear> ReadYears() const {
        std::vector<SavingsYear> years;
        // The left join keeps months that have no bank or date in KART3X. The limits on YIL and AY
        // leave out rows with year or month 0 and guarantee an index from 0 to 11 below.
        for (const TXQuery& card : Rows(
                 Sql(u"SELECT K.YIL, K.AY, K.TASISCI, K.TASISVR, D.TBANKA, D.TTARIH FROM KARTX K LEFT JOIN KART3X D ON "
                     "D.ISYERI = K.ISYERI AND D.KART_YIL = K.YIL AND D.KART_AY = K.AY WHERE K.ISYERI = %1 AND "
                     "K.SICILNO = %2 AND K.YIL > 0 AND K.AY > 0 AND K.AY <= 12 ORDER BY K.YIL, K.AY",
                     x_isyeri, X_sicilno))) {
            // Comparing with the last year alone is enough because the rows come ordered by year.
            // In another order the same year would be started twice.
            if (years.empty() || years.back().year != Count(card, u"YIL"))
                years.push_back({.year = Count(card, u"YIL")});
            // Taken after the push_back above, which may move the years in memory and would leave
            // an older reference dangling.
            SavingsYear::Month& month = years.back().months.at(size_t(Count(card, u"AY") - 1));
            month.amount = Amount(card, u"TASISCI") + Amount(card, u"TASISVR");
            years.back().total += month.amount;
            // Stands after the sum, so a negative amount still lowers the year's total, but date
            // and bank are shown just for months with money paid in.
            if (month.amount <= 0) continue;
            month.date = DateIn(card, u"TTARIH");
            month.bank = Text(card, u"TBANKA");
        }
        return years;
    }

    void WriteHead(const TDataSet& Sicil, int page, int leftYear, int rightYear) {
        // Puts the X into the box whose number equals the reason: 3 marks the third box and leaves
        // the other three blank. A reason of 0 would mark none.
        const auto mark = [this](int reason) { return X_Neden == reason ? u"X"_s : QString(); };
        WriteLines(FillTextForm(
            Head, {ReadText(Sql(u"SELECT TAS_NO FROM SIRKET WHERE ISYERI = %1", x_isyeri)).value_or(QString()),
                   QString::number(page), Text(Sicil, u"TAS_HESNO"), Text(Sicil, u"ADI"), Text(Sicil, u"SOYADI"),
                   Text(Sicil, u"BABAADI"), Text(Sicil, u"DOG_YERI"), DateIn(Sicil, u"DOG_TARIH"), mark(1), mark(2),
                   mark(3), mark(4), QString::number(leftYear), QString::number(rightYear)}));
    }

    void WriteMonths(const SavingsYear& left, const SavingsYear& right) {
        for (int m = 1; m <= 12; ++m) {
            QStringList values;
            // Left year first, then right, to give the eight values in the order of MonthRow.
            for (const SavingsYear* year : {&left, &right}) {
                const SavingsYear::Month& month = year->months[size_t(m - 1)];
                values += {GetRaporText(m), PaddedAmount(AmountWidth, month.amount), month.date, month.bank};
            }
            WriteLines(FillTextForm(MonthRow, values));
        }
    }

    // The right half treats the left year as an earlier one. With 0 earlier, 1,200 left and 2,400
    // right, its earlier sum is 1,200 and its grand total 3,600, while the left half ends with
    // 1,200.
    void WriteFoot(const QString& address, double earlier, double left, double right) {
        const auto field = [](double amount) { return PaddedAmount(AmountWidth, amount); };
        // Rounded once, so that the total in figures and the total in words come from the same
        // value.
        const double all = RoundAmount(earlier + left + right);
        const QString X_Money = NumberToTurkishWords(0, all);
        // The first field for the words gets the whole text and the second what follows the 48th
        // character, which is nothing for a short total.
        WriteLines(FillTextForm(Foot, {field(left), field(right), X_tarih, field(earlier), field(earlier + left),
                                       field(earlier + left), field(all), address, X_Money, X_Money.mid(WordsWidth)}));
    }

    // Counts from 1, like the boxes in the head.
    const int X_Neden;
    const QString X_tarih, X_sicilno, x_isyeri;
};

}  // namespace

void TF_TKSIcB::FormCreate(TObject* Sender) {
    TZuvuOnSorguFormEk2::FormCreate(Sender);
    // The page is chosen before the other tabs are hidden, so that the active page is not one of
    // those that disappear.
    OnSorguPCont->SetActivePage(genel_kisit);
    for (TTabSheet* page : {OnSorgu, KisitTabSheet, SiralamaTabSheet}) page->SetTabVisible(false);
}

// Sets the defaults here and not in FormActivate, which also runs after a look-up and would overwrite what the clerk
// has typed.
void TF_TKSIcB::FormShow(TObject* Sender) {
    TZuvuOnSorguFormEk2::FormShow(Sender);
    // Just a proposal: the text is passed on to the foot as it stands when the report is started.
    F_Tarih->SetText(DateToText(Today()));
    Baslik->SetText({});
}

void TF_TKSIcB::SpeedButton1Click(TObject*) { PickInto(*F_sicilno, EmployeeLookup()); }

void TF_TKSIcB::RaporBtn1Click(TObject*) {
    TRaporForm& report = CreateTextFormReport(*this);
    // The list counts its items from 0 and the boxes from 1, hence the + 1. Values are read from
    // the controls here, before the form closes, and the thread works with the copies.
    TRaporThread::Run<TKartRap>(report, F_neden->ItemIndex() + 1, F_Tarih->Text(), F_sicilno->Text(), CurrentCompany());
    Close();
}

#include "moc_tasarruf_icmal.cpp"
