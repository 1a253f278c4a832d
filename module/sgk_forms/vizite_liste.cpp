/*
 * Fills one page with data of an employee, a dependant or an accident and prints it in one of
 * three designs, chosen by the program number. Leaving the employee or relation field loads rows
 * into stquery, xqSicilek and Qu_escocuk, which the methods that fill the page read later.
 * RaporBtn1Click loads them again, fills the page part by part, adds the premium months and asks
 * before printing if these cover too few days. The rows must therefore be loaded before any method
 * that takes values from them runs.
 */
#include "module/sgk_forms/vizite_liste.h"

#include "framework/controls/rehber_btn.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/data/sql.h"
#include "framework/foundation/messages.h"
#include "module/common/payroll_settings.h"
#include "module/common/payroll_text.h"
#include "module/common/questions.h"
#include "module/common/workplace_number.h"
#include "module/payslips/list_reports.h"
#include "module/selection/graphic_form.h"
#include "module/selection/print_offsets.h"
#include "module/sgk_forms/company_payroll.h"
#include "module/sgk_forms/form_texts.h"
#include "module/sgk_forms/premium_months.h"
#include "module/sgk_forms/selected_employees.h"
#include "module/shell/payroll_lookups.h"
#include "module/shell/refusal.h"
#include "platform/controls/mask_edit.h"
#include "platform/controls/memo.h"
#include "platform/controls/standard.h"
#include "platform/runtime/clock.h"

#include "module/sgk_forms/vizite_liste.form.inc"

namespace {

const ProgramForm<TViziteListe> registration;

// The 13 relation texts have consecutive numbers, 450 to 462, and are listed in the order of TUR.
enum TextNo { FirstRelationText = 450, RelationCount = 13, AllMonthsText = 1649, FewDaysText = 1851 };

QString TitleOf(int paper) { return PayrollText(paper == InsuredPaper ? 759 : paper == DependantPaper ? 761 : 763); }

// As in TitleOf, a number that is neither the insured's nor the dependant's paper is treated as
// the health paper. A further program would need its own case in both.
QString DesignOf(int paper) {
    return paper == InsuredPaper ? u"ViziteSig"_s : paper == DependantPaper ? u"VizEsCocuk"_s : u"sagesco"_s;
}

// Returns false if the typed text isn't a date.
bool AddTypedDate(FormPage page, const QString& name, const TMaskEdit& edit) {
    const std::optional<TDateTime> date = ParseDate(edit.Text());
    if (date) page.AddDateParts(name, *date);
    return date.has_value();
}

void AddStoredDate(FormPage page, const QString& name, const TDataSet& row, QStringView column) {
    // Zero means no date. Without the check it would be printed as a day in December 1899.
    if (const TDateTime date = DateOf(row, column); date > 0) page.AddDateParts(name, date);
}

// A partly filled mask isn't a time and is printed as nothing.
QString TypedTimeOrNothing(const TMaskEdit& edit) { return ParseTime(edit.Text()) ? edit.Text() : QString(); }

// Each box has one or more letters. Marks the box that has `letter`.
void MarkByLetter(FormPage page, char letter, std::initializer_list<std::pair<const char*, QString>> boxes) {
    // A space in the letters makes a blank column count as that box: "D " matches both D and
    // blank. A letter that no box has, such as '-', marks nothing.
    for (const auto& [letters, name] : boxes)
        if (QByteArray(letters).contains(letter)) page.Mark(name, true);
}

QString CountWorkersInMonthOf(TDateTime day) {
    // The month is counted in the current company. A day of 0, passed when no date was typed,
    // falls in December 1899.
    const CompanyMonth month{YearMonth::Of(day), CurrentCompany()};
    return FloatToText(ReadNumber(Sql(u"SELECT COUNT(SICILNO) FROM SICILAY WHERE %1", month.Condition())));
}

}  // namespace

void TViziteListe::FormCreate(TObject* Sender) {
    TZuvuOnSorguForm::FormCreate(Sender);
    ShowGraphicOutputOnly(*this, false);
    // The panel belongs to versions below 301, for which RaporBtn1Click also leaves the work to
    // the base class.
    TaslakPanel->SetVisible(!IsVersionAtLeast301());
    const int paper = ZelPrgNo();
    SetCaption(TitleOf(paper));
    const auto show = [](bool visible, std::initializer_list<TControl*> controls) {
        for (TControl* control : controls) control->SetVisible(visible);
    };
    // Controls that the chosen paper has no use for are hidden but keep their values, so printing
    // has to check the paper as well as the control.
    show(paper == InsuredPaper, {cbUcretBasim, CbEkkazanc, NEVizTarih, NEVizTarih_L, Vizite_Saat, Vizite_Saat_L});
    show(paper != InsuredPaper, {Yakder, Yakder_L});
    show(paper == HealthPaper, {BazTar, BazTar_L, GecerlilikTar, GecerlilikTar_L});
    Kaza->SetTabVisible(paper == InsuredPaper);
    if (paper == HealthPaper) cb120gun->SetCaption(PayrollText(AllMonthsText));
    for (int i = 0; i < RelationCount; ++i) Yakder->Items()->Add(PayrollText(FirstRelationText + i));
    Yakder->SetItemIndex(0);
    for (TMaskEdit* edit : {Duzenleme_tarihi, MEKabulEdisTar}) edit->SetText(DateToText(Today()));
    OnSorguPCont->SetActivePage(genel_kisit);
}

// --- Employee, dependant and accident ---

void TViziteListe::RehberBtn1Click(TObject*) {
    // A number picked from the list doesn't pass through leaving the field, so the handler is
    // called directly.
    if (PickInto(*Sicilno, EmployeeLookup())) SicilnoExit(nullptr);
}

bool TViziteListe::ReadEmployee() {
    const QString card = Sql(u"ISYERI = %1 AND SICILNO = %2", CurrentCompany(), Sicilno->Text().trimmed());
    const bool found = stquery->RecSQL(u"SELECT * FROM SICIL WHERE "_s + card);
    // Read even if the employee wasn't found, so that xqSicilek doesn't keep the row of the
    // employee shown before. An employee may also lack this row, which is why its readers check
    // Found().
    xqSicilek->RecSQL(u"SELECT * FROM SICILEK WHERE "_s + card);
    adsoyad->SetText(found ? NameOf(*stquery) : QString());
    return found;
}

void TViziteListe::ReadDependant() {
    // The list counts from 0 and TUR from 1, so item 3 looks for TUR 4.
    Qu_escocuk->RecSQL(Sql(u"SELECT * FROM ES_COCUK WHERE ISYERI = %1 AND SICILNO = %2 AND TUR = %3", CurrentCompany(),
                           Sicilno->Text().trimmed(), Yakder->ItemIndex() + 1));
}

void TViziteListe::SicilnoExit(TObject*) {
    // Comes before the check for an empty field, because clearing the number must also clear the
    // name of the previous employee.
    const bool found = ReadEmployee();
    if (Sicilno->Text().trimmed().isEmpty()) return;
    if (!found) RefuseQuietly(*Sicilno, u"%1 sicil numaralı personel yok."_s.arg(Sicilno->Text().trimmed()));
    // Takes the employee's number from stquery, so it can run only after ReadEmployee has found
    // the row.
    if (ZelPrgNo() == HealthPaper) ShowValidity();
    if (ZelPrgNo() != InsuredPaper) ReadDependant();
}

void TViziteListe::YakderExit(TObject*) { ReadDependant(); }

// The paper is valid for six months from the last day for which premiums were paid.
void TViziteListe::ShowValidity() {
    const EmployeeMonth employee = CompanyMonth::Current().Employee(Text(*stquery, u"SICILNO"));
    TXQuery row(nullptr);
    std::optional<YearMonth> card;
    // Only cards with a real year and month count, newest first, so the first row is the last
    // month in the ledger.
    if (row.RecSQL(Sql(u"SELECT YIL, AY FROM KARTX WHERE %1 AND YIL > 0 AND AY BETWEEN 1 AND 12 "
                       "ORDER BY YIL DESC, AY DESC",
                       employee.ConditionOfEmployee())))
        card = {Count(row, u"YIL"), Count(row, u"AY")};
    TDateTime base = card ? card->LastDay() : 0;
    if (const Employments his = Employments::Of(employee); !his.empty()) {
        const Employment& latest = his.back();
        if (!card) base = latest.entry;
        // An exit replaces the base if it is later, or if it lies in the card's own month. With a
        // card for February 2024 the base is the 29th; an exit on 10 February moves it back to the
        // 10th, and the paper is valid until 10 August. An exit in January leaves the 29th.
        // Without a card, the latest entry is the starting point.
        if (latest.exit > base || (card && card->Contains(latest.exit))) base = latest.exit;
    }
    BazTar->SetText(DateText(base));
    GecerlilikTar->SetText(base > 0 ? DateText(AddMonths(base, 6)) : QString());
}

void TViziteListe::KazatarihExit(TObject*) {
    // Replaces a count typed before. A text that isn't a date leaves the count as it is.
    if (const std::optional<TDateTime> day = ParseDate(Kazatarih->Text()))
        isci_say->SetText(CountWorkersInMonthOf(*day));
}

void TViziteListe::Vizite_SaatExit(TObject*) {
    // The mask may contribute characters of its own, so only digits show that something was typed.
    // An empty time is accepted.
    const bool isTyped = std::ranges::any_of(Vizite_Saat->Text(), [](QChar each) { return each.isDigit(); });
    if (isTyped && !ParseTime(Vizite_Saat->Text())) RefuseQuietly(*Vizite_Saat, u"Geçerli bir saat giriniz."_s);
}

// --- Printing the form ---

void TViziteListe::AddWorkplaceParams(FormPage page) const {
    const CompanyPayroll payroll(CurrentCompany());
    const TDataSet& company = payroll.Row();
    page.Add(u"Adres"_s, StreetOf(company));
    // A name of 50 characters is split into 35 and 15. A short one leaves the second line empty.
    page.Add(u"unvan"_s, Text(company, u"UNVAN").left(35));
    page.Add(u"unvan1"_s, Text(company, u"UNVAN").mid(35));
    page.Add(u"ilce"_s, Text(company, u"ILCE"));
    page.Add(u"il"_s, Text(company, u"IL"));
    page.Add(u"pk"_s, Text(company, u"POSTAKODU"));
    page.AddBoxes(u"issskno"_s, WorkplaceNumber(company).TextForBoxes(), 26);
    // The dates are added one after another as the condition is evaluated, and the first text that
    // isn't a date ends the chain. Without a valid DuzTar, neither KabulTar nor gectar is added.
    if (AddTypedDate(page, u"DuzTar"_s, *Duzenleme_tarihi) && AddTypedDate(page, u"KabulTar"_s, *MEKabulEdisTar) &&
        ZelPrgNo() == HealthPaper)
        AddTypedDate(page, u"gectar"_s, *GecerlilikTar);
}

void TViziteListe::AddInsuredParams(FormPage page) const {
    const TDataSet& card = *stquery;
    page.Add(u"tckimlik"_s, IdentityNumberOf(card));
    page.Add(u"signo"_s, Text(card, u"SSK_NO"));
    page.Add(u"adsoyad"_s, NameOf(card));
    page.Add(u"babaadi"_s, Text(card, u"BABAADI"));
    MarkByLetter(page, Letter(card, u"CINSIYET", 'E'), {{"E", u"erkek"_s}, {"K", u"Kadin"_s}});
    // Turkish nationality is a mark in a box, any other is printed as text.
    if (Text(card, u"UYRUGU").trimmed() == u"T.C.")
        page.Mark(u"TC"_s, true);
    else
        page.Add(u"ulke"_s, Text(card, u"UYRUGU"));
    page.Add(u"Dogyer"_s, Text(card, u"DOG_YERI"));
    AddStoredDate(page, u"DTar"_s, card, u"DOG_TARIH");
    page.Add(u"tel"_s, Text(card, u"TEL"));
    if (xqSicilek->Found()) page.Add(u"ceptel"_s, Text(*xqSicilek, u"CEPTEL"));
    page.Add(u"ADRES1"_s, Text(card, u"ADRES").left(50));
    page.Add(u"ADRES2"_s, Text(card, u"ADRES").mid(50));
    AddStoredDate(page, u"gtar"_s, card, u"GIRISTAR");
    // Education and kind of employment are added only to the insured's own paper.
    if (ZelPrgNo() != InsuredPaper) return;
    // The default '-' is in no box, so an employee without a recorded education gets no mark. Any
    // of D, S, U and Y marks the one box "yuksek".
    MarkByLetter(page, Letter(card, u"TAHSILI", '-'),
                 {{"DSUY", u"yuksek"_s}, {"I", u"ilkokul"_s}, {"L", u"lise"_s}, {"O", u"ortaokul"_s}});
    if (!xqSicilek->Found()) return;
    MarkByLetter(page, Letter(*xqSicilek, u"ISTIHDAM", 'D'),
                 {{"D ", u"DAIMI"_s}, {"G", u"GECICI"_s}, {"M", u"MEVSIMLIK"_s}});
    MarkByLetter(page, Letter(*xqSicilek, u"C_YEDEK1", 'F'),
                 {{"D", u"ISTDIGER"_s}, {"F ", u"FULLTIME"_s}, {"P", u"PARTTIME"_s}});
}

void TViziteListe::AddDependantParams(FormPage page) const {
    // Without a row for the chosen relation, the whole part stays blank and the paper can still be
    // printed.
    if (!Qu_escocuk->Found()) return;
    const TDataSet& dependant = *Qu_escocuk;
    // The first three relations have their own boxes. Any index beyond them falls back to the
    // child's box, so items 3 to 12 all mark "cocuk".
    page.Mark(QStringList{u"es"_s, u"anne"_s, u"baba"_s}.value(Yakder->ItemIndex(), u"cocuk"_s), true);
    page.Add(u"ytckimlik"_s, Text(dependant, u"MERNISNO"));
    page.Add(u"yadsoyad"_s, JoinedColumns(dependant, {u"ADI", u"SADI"}));
    MarkByLetter(page, Letter(dependant, u"CINSIYET", 'E'), {{"E", u"yerkek"_s}, {"K", u"YKadin"_s}});
    if (Text(dependant, u"UYRUGU") == u"T.C.")
        page.Mark(u"YTC"_s, true);
    else
        page.Add(u"Yulke"_s, Text(dependant, u"UYRUGU"));
    page.Add(u"YDOGYER"_s, Text(dependant, u"DYER"));
    AddStoredDate(page, u"YDogTar"_s, dependant, u"DTAR");
    page.Add(u"yADRES1"_s, Text(dependant, u"ADRES").left(35));
    page.Add(u"yADRES2"_s, Text(dependant, u"ADRES").mid(35));
}

void TViziteListe::AddAccidentParams(FormPage page) const {
    constexpr int lineLength = 100;
    // A typed count takes precedence. Only an empty field is filled by counting the workers in the
    // month of the accident.
    const bool isCounted = !isci_say->Text().trimmed().isEmpty();
    page.Add(u"kiscisay"_s,
             isCounted ? isci_say->Text() : CountWorkersInMonthOf(ParseDate(Kazatarih->Text()).value_or(0)));
    for (int line = 0; line < 3; ++line) {
        // Each text is cut into three lines of 100 characters: 285 characters give 100, 100 and
        // 85. Text after the 300th isn't printed, and lines beyond the end are empty.
        page.Add(u"KYapilanis"_s + QString::number(line + 1), Yapilanis->Text().mid(line * lineLength, lineLength));
        page.Add(u"kolus"_s + QString::number(line + 1), iskaz_sekli->Text().mid(line * lineLength, lineLength));
    }
    page.Add(u"kyeri"_s, Yeri->Text());
    page.Add(u"ksaat"_s, TypedTimeOrNothing(*KazaSaat));
    page.Add(u"KIsSaat"_s, TypedTimeOrNothing(*isbasi_saati));
    int number = 0;
    for (const TZelEdit* witness : {tanik1, Tanik2, Tanik3, Tanik4})
        page.Add(u"ktanik"_s + QString::number(++number), witness->Text());
    AddTypedDate(page, u"KTAR"_s, *Kazatarih);
    // The time of the visit is printed only together with a valid date.
    if (AddTypedDate(page, u"VTar"_s, *NEVizTarih)) page.Add(u"VSaat"_s, TypedTimeOrNothing(*Vizite_Saat));
}

void TViziteListe::RaporBtn1Click(TObject* Sender) {
    constexpr int leastDays = 30;
    TZuvuOnSorguForm::RaporBtn1Click(Sender);
    if (!IsVersionAtLeast301()) return;
    // Read again because the number or the relation may have changed without its field being left.
    if (!ReadEmployee()) RefuseQuietly(*Sicilno, u"Personelin sicil numarasını giriniz."_s);
    ReadDependant();
    const auto paper = VisitPaper(ZelPrgNo());
    GraphicForm form(DesignOf(paper), TitleOf(paper));
    const FormPage page = form.AddPage(u"PAGE1"_s, false);
    AddWorkplaceParams(page);
    AddInsuredParams(page);
    paper == InsuredPaper ? AddAccidentParams(page) : AddDependantParams(page);
    // Returns the days covered by the months it added, on which the question below depends.
    const int days = AddPremiumMonths(page, *stquery,
                                      {.paper = paper,
                                       .withCurrentMonth = SimdiDahil->Checked(),
                                       .includesAllCompanies = CB_OncSirBilAl->Checked(),
                                       .showsAllMonths = cb120gun->Checked(),
                                       .showsAmounts = cbUcretBasim->Checked(),
                                       .showsExtraSeparately = paper == InsuredPaper && CbEkkazanc->Checked()});
    // Exactly 30 days print without a question, 29 don't. Answering no ends here, before anything
    // is sent to the printer.
    if (days < leastDays && !Agrees(PayrollText(FewDaysText))) return;
    form.Print(*this, Koordinat);
}

#include "moc_vizite_liste.cpp"
