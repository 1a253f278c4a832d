/*
 * Prints an identity notification with one page for each selected employee. RaporBtn1Click lets
 * the base class prepare the selection, opens the employee cards and fills each page from the
 * company row, the card and the controls of the form. Workplace, earlier work and preparer are
 * therefore the same on all pages of a run, and only the employee's part changes. Items are added
 * under a field name, mostly with a template cell, and some are left out when there is nothing to
 * show.
 */
#include "module/sgk_forms/calis_kim_bild.h"

#include "framework/controls/rehber_btn.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/data/sql.h"
#include "module/common/payroll_settings.h"
#include "module/selection/graphic_form.h"
#include "module/selection/print_offsets.h"
#include "module/sgk_forms/company_payroll.h"
#include "module/sgk_forms/form_texts.h"
#include "module/sgk_forms/selected_employees.h"
#include "platform/controls/date_time_picker.h"
#include "platform/controls/standard.h"
#include "platform/runtime/clock.h"

#include "module/sgk_forms/calis_kim_bild.form.inc"

namespace {

const ProgramForm<TfrmCalisKimBild> registration;

// Stands for "no birth date", because a date picker can't be empty.
TDateTime NoBirthDate() { return EncodeDate(1888, 1, 1); }

// The field and cell to mark for one item of a radio group.
struct Box {
    QString name;
    TemplateCell cell;
};
// The boxes must be in the order of the group's items: index 1 of rgIsyertur marks Turkonut in
// cell {7, 52}. With nothing chosen the index is -1 and no box is marked. An item without a box
// makes at() throw.
void MarkChosen(FormPage page, const TRadioGroup& choice, const std::vector<Box>& boxes) {
    if (choice.ItemIndex() < 0) return;
    const Box& box = boxes.at(size_t(choice.ItemIndex()));
    page.Mark(box.name, true, box.cell);
}

void AddEmployee(FormPage page, const TDataSet& card) {
    const auto add = [&](const QString& name, QStringView column, TemplateCell cell = {}) {
        page.Add(name, Text(card, column), cell);
    };
    const QString name = JoinedColumns(card, {u"SOYADI", u"ADI"});
    const QString identity = IdentityNumberOf(card);
    const QString birth = Text(card, u"DOG_YERI") + u' ' + DateText(card, u"DOG_TARIH");
    page.Add(u"Soyadi"_s, name, {16, 24});
    // The same number goes to one of two fields: with status Y it is entered as a passport number,
    // otherwise as an identity number.
    if (Text(card, u"SSKDURUM") == u"Y")
        page.Add(u"Pasaport"_s, identity, {19, 89});
    else
        page.Add(u"Tckimlikno"_s, identity, {15, 24});
    add(u"babaadi"_s, u"BABAADI", {17, 24});
    page.Add(u"Dogumyertar"_s, birth, {18, 24});
    // A code other than these three gives an empty text, and the field is then left out.
    static const QHash<QString, QString> marriage = {{u"E"_s, u"Evli"_s}, {u"B"_s, u"Bekar"_s}, {u"D"_s, u"Dul"_s}};
    if (const QString status = marriage.value(Text(card, u"MEDENIHAL")); !status.isEmpty())
        page.Add(u"Medenihali"_s, status, {19, 24});
    add(u"Uyrugu"_s, u"UYRUGU", {20, 24});
    add(u"NufusIl"_s, u"NUFUS_IL", {16, 89});
    add(u"NufusIlce"_s, u"NUFUS_ILCE", {17, 89});
    page.Add(u"Bucakkoy"_s, JoinedColumns(card, {u"NUFUS_MAH", u"NUFUS_KOY"}), {18, 89});
    add(u"Cilt"_s, u"CILT_NO");
    add(u"Sayfa"_s, u"SAYFA_NO");
    add(u"Kutuk"_s, u"KUTUK_NO");
    page.Add(u"SeriNo"_s, DateText(card, u"VERILISTAR") + u' ' + Text(card, u"SERI_NO"));
    add(u"Peradres"_s, u"ADRES", {25, 24});
    add(u"Pertel"_s, u"TEL", {20, 89});
    add(u"Yeniis"_s, u"GOREVI", {23, 24});
    page.Add(u"Yeniisyer"_s, {});
    // The setting KIMLIKBUNYE decides which of the card's two entry dates is printed as the start
    // of work.
    page.Add(u"BaslamaTar"_s, DateText(card, MirvalenFlag("KIMLIKBUNYE") ? u"BUNYE_GIRTAR"_s : u"GIRISTAR"_s),
             {24, 67});

    // A card without an exit date gives 0 here.
    const TDateTime exit = DateOf(card, u"CIKISTAR");
    if (exit > 0) page.Add(u"AyrilisTarih"_s, DateText(exit), {47, 96});
    // The fields below repeat the employee's identity for the notice of leaving. They are filled
    // when there is an exit date, or without one if the setting allows it. Because of this return,
    // fields needed on all pages must be added above it.
    if (exit == 0 && !GetSetting_CAKBCIKISTARKONTROLYOK()) return;
    page.Add(u"Tckimlikno2"_s, identity, {45, 24});
    page.Add(u"Soyadi2"_s, name, {46, 24});
    add(u"babaadi2"_s, u"BABAADI", {47, 24});
    page.Add(u"Dogumyertar2"_s, birth, {48, 24});
}

}  // namespace

void TfrmCalisKimBild::FormCreate(TObject* Sender) {
    TZuvuOnSorguFormEk2::FormCreate(Sender);
    ShowGraphicOutputOnly(*this, true);
    dtpTarih->SetDate(Today());
    // Marks the preparer's birth date as not given; AddPreparer tests for the same value.
    dateDuzenDogTar->SetDate(NoBirthDate());
}

void TfrmCalisKimBild::AddWorkplace(FormPage page, const TDataSet& company) const {
    MarkChosen(page, *rgIsyertur, {{u"Turis"_s, {7, 38}}, {u"Turkonut"_s, {7, 52}}, {u"Turyurt"_s, {7, 67}}});
    page.Add(u"Il"_s, Text(company, u"IL"), {9, 11});
    page.Add(u"Ilce"_s, Text(company, u"ILCE"), {9, 38});
    page.Add(u"Mevki"_s, Text(company, u"CADDE"), {11, 11});
    page.Add(u"Cadde"_s, Text(company, u"SOKAK"), {11, 38});
    page.Add(u"Binano"_s, Text(company, u"KAPINO"), {11, 67});
    page.Add(u"Telno"_s, Text(company, u"TELEFON"), {11, 79});
}

void TfrmCalisKimBild::AddEarlierWork(FormPage page) const {
    page.Add(u"Eskiis"_s, eskiAdi->Text().trimmed(), {22, 24});
    page.Add(u"Eskiisyer"_s, eskiYeri->Text().trimmed(), {22, 49});
    page.Add(u"Eskiadres"_s, eskiAdres->Text().trimmed(), {22, 67});
    // The picker can't be empty and starts at today's date, so without the test for an earlier job
    // a page would show today as the leaving date. 1 January 1900 also counts as no date.
    if (!eskiAdi->Text().isEmpty() && dtpTarih->Date() != EncodeDate(1900, 1, 1))
        page.Add(u"Eskiayriltar"_s, DateToText(dtpTarih->Date()), {22, 117});
}

void TfrmCalisKimBild::AddPreparer(FormPage page) const {
    page.Add(u"Tckimlikno3"_s, NEDuzenTCKimlik->Text().trimmed(), {28, 24});
    page.Add(u"DuzenSoyadi"_s, edtDuzenSoyadi->Text(), {29, 24});
    page.Add(u"DuzenBabaadi"_s, edtDuzenbaba->Text(), {30, 24});
    // Place and date of birth share one field, which is left out as a whole while the picker still
    // has its starting value.
    if (dateDuzenDogTar->Date() != NoBirthDate())
        page.Add(u"Duzendogyertar"_s, edtDuzenDogyer->Text() + u' ' + DateToText(dateDuzenDogTar->Date()), {31, 24});
    page.Add(u"Duzenuyrugu"_s, edtDuzenuyruk->Text(), {32, 24});
    page.Add(u"Duzenadres"_s, edtDuzenadres->Text(), {33, 24});
    MarkChosen(page, *rg1,
               {{u"Durumsahip"_s, {29, 116}}, {u"Durumkiraci"_s, {30, 116}}, {u"Durumsorumlu"_s, {31, 116}}});
    MarkChosen(page, *rg3, {{u"Durumyurt"_s, {32, 116}}, {u"Durumyonet"_s, {33, 116}}});
}

void TfrmCalisKimBild::RaporBtn1Click(TObject* Sender) {
    TZuvuOnSorguFormEk2::RaporBtn1Click(Sender);
    // One payroll serves all pages, because the base form selects employees of the current company
    // only.
    const CompanyPayroll payroll(CurrentCompany());
    GraphicForm form(u"CalisKimlikBild"_s, u"Çalışanlara Ait Kimlik Bildirme Belgesi (Form 2)"_s);
    // Has to follow the base class's click handler, which may still have to make the restrictions
    // that SelectionOf reads.
    SelectionOf(*this).Open(*stquery, EmployeeCardsSql());
    for (const TXQuery& card : Rows(*stquery)) {
        const FormPage page = form.AddPage();
        AddWorkplace(page, payroll.Row());
        AddEmployee(page, card);
        AddEarlierWork(page);
        AddPreparer(page);
    }
    // If no employee was selected, a single page without any entries is printed.
    if (form.PageCount() == 0) form.AddPage();
    form.Print(*this, Koordinat, {u"KimlikBildirimi"_s, 49});
}

#include "moc_calis_kim_bild.cpp"
