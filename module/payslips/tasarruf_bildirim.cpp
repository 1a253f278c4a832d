/*
 * Prints a one-page notice about an employee's compulsory savings for each employee selected on
 * the form. The form's handlers set defaults and, on the report button, copy the typed values and
 * the current company into a TIsDegTB. Its BuildReport walks through the selected employees, and
 * WriteNoticePage gathers one employee's figures from several tables and fills them into the text
 * form Notice. The values must be passed in the order in which the form's fields appear.
 */
#include "module/payslips/tasarruf_bildirim.h"

#include "framework/controls/rehber_btn.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/controls/zel_mask_edit.h"
#include "framework/data/sql.h"
#include "framework/foundation/messages.h"
#include "framework/reports/rapor_form.h"
#include "module/common/months.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_settings.h"
#include "module/payslips/list_reports.h"
#include "module/payslips/report_texts.h"
#include "module/payslips/text_report_thread.h"
#include "module/shell/program_table.h"
#include "platform/controls/standard.h"
#include "platform/runtime/clock.h"

#include "module/payslips/tasarruf_bildirim.form.inc"

namespace {

// A static object, so the form is registered when the program starts.
const ProgramForm<TF_IsDegTB> registration;

// Each run of # is a field, and there are twelve, counted line by line from left to right. Months
// and bank code share a line, as do the two amounts. Ú, ¿, À and Ù are the corners of the boxes in
// the line printer's code page, so they must stay as they are. An edit must keep the lines equally
// long, or the right-hand frame shifts.
constexpr QStringView Notice =
    uR"(
ÚÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄ¿
³                                                                                                                                 ³
³                                                                                                                                 ³
³                                  İŞYERİ DEĞİŞİKLİĞİNDE DÜZENLENECEK TASARRUFU TEŞVİK BİLDİRİMİ                                  ³
³                                                                                                                                 ³
³                                                                                                                                 ³
³                                                                                                                                 ³
³                                      ÚÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄ¿                                                    ³
³ TASARRUFU TEŞVIK İŞYERİ SİCİL NO   : ³#####################################³                                                    ³
³                                      ÀÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÙ                                                    ³
³                                      ÚÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄ¿                                                    ³
³ TASARRUFU TEŞVİK PERSONEL HESAP NO : ³#####################################³                                                    ³
³                                      ÀÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÙ                                                    ³
³                                      ÚÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄ¿                                                    ³
³                                ADI : ³#####################################³                                                    ³
³                                      ÀÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÙ                                                    ³
³                                      ÚÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄ¿                                                    ³
³                             SOYADI : ³#####################################³                                                    ³
³                                      ÀÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÙ                                                    ³
³                                                                                                                                 ³
³ BU İŞYERİNDEKİ :                                                                                                                ³
³                                      ÚÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄ¿                                                                ³
³ İLK KESİNTİNİN ÖDENDİĞİ AY/YIL     : ³#########################³                                                                ³
³                                      ÀÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÙ                                                                ³
³                                      ÚÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄ¿                          ÚÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄ¿           ³
³ KESİNTİ YAPILAN SÜRE (AY OLARAK)   : ³#########################³ TASARRUF BANKA KODU    : ³#########################³           ³
³                                      ÀÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÙ                          ÀÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÙ           ³
³ BU ŞAHIS ICIN YATIRILAN TOPLAM       ÚÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄ¿          VARSA ODENMIS   ÚÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄ¿           ³
³ KESİNTİ VE KATKI TUTARI            : ³#########################³          OLAN NEMA       ³#########################³           ³
³                                      ÀÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÙ          TUTARI          ÀÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÙ           ³
³                                                                                                                                 ³
³                                                                                                                                 ³
³                                                                                                                                 ³
³                    Yukaridaki  bilgilerin dogrulugunu ve kesinti ve katkilarin Tasarrufu  Tesvik  Hesaplarina                   ³
³              yatirildigini  beyan  eder, yalnis bilgilerin sorumlulugunun kurulusumuza ait olacagini,  yalnis                   ³
³              bilgiden  dolayi  Tasarrufu  Tesvik Hesaplarinin ugrayacagi zararlari 6813  sayili  Kanunun  51.                   ³
³              Maddesindeki usul ve oranlar dahilindeki faiz ve cezasi ile birlikte muteselsilen sorumlu olarak                   ³
³              odemeyi taahhut ederiz. ##########                                                                                 ³
³                                                                                                                                 ³
³                                                                                                                                 ³
³                                                                                                                                 ³
³ BORDROYU DÜZENLEYENİN :                                                                     İŞYERİNİN MÜHÜR VEYA KAŞESİ         ³
³                                                                                                                                 ³
³ ADI SOYADI            : ###################################                                             (İMZA)                  ³
³                                                                                                                                 ³
³ GÖREVİ VEYA ÜNVANI    : ###################################                                                                     ³
³                                                                                                                                 ³
³ İMZASI                :                                                                                                         ³
³                                                                                                                                 ³
³                                                                                                                                 ³
³                                                                                                                                 ³
ÀÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÙ)";

// Both amounts are padded to this width, so it has to fit the boxes that hold them in the form.
constexpr int AmountWidth = 24;

// What the clerk has typed, copied when the report starts, so that the report needn't read the
// controls while it runs. RaporBtn1Click fills the fields by position; reordering them would put
// values in the wrong places, as all are strings.
struct Declaration {
    QString X_Tarih, X_Adsoyad, X_Unvan, X_banka;
};

class TIsDegTB : public TTextReportThread {
public:
    TIsDegTB(TRaporForm& form, Declaration declaration, QString company)
        : TTextReportThread(form), typed_(std::move(declaration)), company_(std::move(company)) {}

private:
    void BuildReport() override {
        UseFrames();
        // The same for all pages, so it is read once before the loop. If the company has no such
        // number, the field is left empty.
        const QString workplace =
            ReadText(Sql(u"SELECT TAS_NO FROM SIRKET WHERE ISYERI = %1", company_)).value_or(QString());
        TXQuery SicilAyotr(nullptr);
        SicilAyotr.SQL()->SetText(Sql(u"select * from sicilayotr where isyeri = %1", company_));
        // The form's selection and order must be added to the statement before Open runs it.
        RapFrm->SetWhereClause(SicilAyotr);
        RapFrm->SetOrderByClause(SicilAyotr);
        // Checks for termination between employees, so a cancelled report ends after a whole page.
        for (SicilAyotr.Open(); !SicilAyotr.Eof() && !Terminated(); SicilAyotr.Next()) {
            WriteNoticePage(workplace, Text(SicilAyotr, u"SICILNO"));
            BreakPage();
        }
    }

    void WriteNoticePage(const QString& workplace, const QString& number) {
        // The condition that picks this employee, shared by the queries below. Its values are
        // already quoted by Sql, so Raw inserts it as it is; quoting it again would turn it into a
        // string.
        const Raw his{Sql(u"ISYERI = %1 AND SICILNO = %2", company_, number)};
        TXQuery Sicil(nullptr), Nema(nullptr), OnceNema(nullptr), Kart(nullptr);
        Sicil.RecSQL(
            Sql(u"SELECT GIRISTAR, TAS_HESNO, ADI, SOYADI, SICKES_KUM_ISCI, SICKES_KUM_ISVR FROM SICIL WHERE %1", his));
        // Adds the employer's and the worker's cumulative contributions, as the form asks for a
        // single total of deductions and contributions.
        double deposited = Amount(Sicil, u"SICKES_KUM_ISVR") + Amount(Sicil, u"SICKES_KUM_ISCI");
        double interest = 0;
        // Adds the interest already paid and the interest still due. Without a row, the interest
        // stays 0.
        if (Nema.RecSQL(Sql(u"SELECT ODENEN, ODENECEK FROM NEMA WHERE %1", his)))
            interest = Amount(Nema, u"ODENEN") + Amount(Nema, u"ODENECEK");
        // The opening card (YIL = 0) contains the savings from earlier workplaces, which don't belong in this notice.
        if (OnceNema.RecSQL(Sql(u"SELECT OINEMA, TASISCI, TASISVR FROM KARTX WHERE %1 AND YIL = 0 AND AY = 0", his))) {
            // With 500 and 300 on the employee's card and 120 and 80 on the opening card, 800 -
            // 200 = 600 remains. Without an opening card, the totals are used unchanged.
            deposited -= Amount(OnceNema, u"TASISVR") + Amount(OnceNema, u"TASISCI");
            interest -= Amount(OnceNema, u"OINEMA");
        }
        // The deductions ended with May 2000.
        const int months =
            int(ReadNumber(Sql(u"SELECT COUNT(YIL) FROM KARTX WHERE %1 AND YIL > 0 AND AY > 0 AND TASISVR > 0 AND "
                               "(YIL < 2000 OR (YIL = 2000 AND AY < 6))",
                               his)));
        // The month of entry is the fallback for an employee without monthly cards.
        YearMonth first = YearMonth::Of(Sicil.FieldByName(u"GIRISTAR")->AsDateTime());
        if (Kart.RecSQL(Sql(u"SELECT YIL, AY FROM KARTX WHERE %1 AND YIL > 0 AND AY > 0 ORDER BY YIL, AY", his)))
            first = std::max(first, YearMonth{Count(Kart, u"YIL"), Count(Kart, u"AY")});
        // The month has no leading zero, as in 3/1998.
        const QString x_ayyil = QString::number(first.month) + u'/' + QString::number(first.year);

        // These twelve values follow the order of the fields in Notice. A field added to or moved
        // in the form needs the same change here, or the values after it end up in the wrong
        // boxes.
        WriteLines(FillTextForm(
            Notice, {workplace, Text(Sicil, u"TAS_HESNO"), Text(Sicil, u"ADI"), Text(Sicil, u"SOYADI"), x_ayyil,
                     QString::number(months), typed_.X_banka, PaddedAmount(AmountWidth, deposited),
                     PaddedAmount(AmountWidth, interest), typed_.X_Tarih, typed_.X_Adsoyad, typed_.X_Unvan}));
    }

    // The report owns copies of these values, so it doesn't depend on the form after it has
    // started.
    const Declaration typed_;
    const QString company_;
};

}  // namespace

void TF_IsDegTB::FormCreate(TObject* Sender) {
    TZuvuOnSorguFormEk2::FormCreate(Sender);
    // The notice is for employees who leave, so the look-ups also offer former employees.
    for (TRehberBtn* lookup : {sicilno1_rehber, sicilno2_rehber}) lookup->LURestriction = BuildWorkplaceFilter();
}

// Sets the defaults here and not in FormActivate, which also runs after a look-up and would overwrite what the clerk
// has typed.
void TF_IsDegTB::FormShow(TObject* Sender) {
    TZuvuOnSorguFormEk2::FormShow(Sender);
    // The clerk can overwrite this date; it is printed below the declaration on the notice.
    F_tarih->SetText(DateToText(Today()));
    Baslik->SetText({});
}

void TF_IsDegTB::RaporBtn1Click(TObject* Sender) {
    // The base form's handler runs before the report is created.
    TZuvuOnSorguFormEk2::RaporBtn1Click(Sender);
    TRaporForm& report = CreateTextFormReport(*this);
    // The margin has to be set before the report starts writing its pages.
    report.RaporBook->SetPrintTopMargin(0.1);
    // The typed values and the company are read at this moment, so a later change on the form or
    // of the current company doesn't affect a report in progress.
    TRaporThread::Run<TIsDegTB>(
        report, Declaration{F_tarih->Text(), F_adsoyad->Text(), F_unvan->Text(), F_banka->Text()}, CurrentCompany());
}

#include "moc_tasarruf_bildirim.cpp"
