/*
 * Collects the restrictions that pick employees and the new values for their columns, and hands
 * both to the virtual Change inside a batch run. The edits of the first page become restrictions
 * only when that page is left: Kolaykisitlar then rebuilds the shared Restrictions list and keeps
 * the texts it made in generalConditions_. Conditions compares the list with those texts to decide
 * which lines may be joined by OR. Restrictions name their column by its position, so the order
 * set up in NameColumns, the enum below and the order of the code edits must agree.
 */
#include "module/period/p_hizli_deg_form.h"

#include "framework/controls/rehber_btn.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/controls/zel_mask_edit.h"
#include "framework/data/sql.h"
#include "framework/forms/bas_child_form.h"
#include "framework/foundation/messages.h"
#include "module/common/employments.h"
#include "module/common/payroll_session.h"
#include "module/common/payroll_settings.h"
#include "module/common/questions.h"
#include "module/shell/batch_window.h"
#include "module/shell/payroll_lookups.h"
#include "module/shell/pzel_form.h"
#include "module/shell/range_end.h"
#include "module/shell/refusal.h"
#include "platform/controls/standard.h"

#include "module/period/p_hizli_deg_form.form.inc"

namespace {

// Indexes in the list of restricted columns. After the wage code come the group, the five codes and the detail code.
enum { Company = 0, EmployeeNumber = 1, WageCode = 4 };

// The letters that a column may hold. Any other letter would be stored without having a meaning.
QString AllowedLetters(const QString& column) {
    // Each character of a value is one allowed letter, so the hyphen of TAHSILI counts as a letter
    // too. Column names are compared with case, so they must come in capitals.
    static const std::map<QString, QString> letters = {{u"SSK_DURUM"_s, u"NECY"_s},
                                                       {u"CINSIYET"_s, u"EK"_s},
                                                       {u"MEDENIHAL"_s, u"EBD"_s},
                                                       {u"TAHSILI"_s, u"-IOLYSUD"_s},
                                                       {u"UCRET_NEVI"_s, u"AGS"_s}};
    static const QStringList yesOrNo =
        u"GOCMEN TAS_VAR TASGERI NETTENGIT ASGARI_UCRETLI C_YEDEK2 S_YEDEK2"_s.split(u' ');
    if (const auto found = letters.find(column); found != letters.end()) return found->second;
    // K5921_EM2_TERKIN passes this test and takes E or H; TK5921_EM2_TERKIN_TUTAR does not,
    // because it starts with T.
    const bool isRemission = column.startsWith(u'K') && column.contains(u"_TERKIN");
    // An empty result means that the column has no fixed letters, not that no letter is allowed;
    // ObjectionTo relies on this.
    return isRemission || yesOrNo.contains(column) ? u"EH"_s : QString();
}

// Leaves the restriction empty, so a caller that needs one adds it to the result. The key column
// comes first and its caption follows from its name; callers may append further columns.
TLookup CodeLookup(const QString& table, const QString& key, const QString& name, int title) {
    const QString keyCaption = key == u"SICILNO" ? GetIdText(154) : key == u"DETAYKOD" ? GetIdText(590) : u"Kod"_s;
    return {.table = table,
            .columns = {{key, keyCaption, ftString}, {name, GetIdText(name == u"ISIM" ? 173 : 164), ftString}},
            .title = GetIdText(title)};
}

}  // namespace

void TPHizliDegForm::FormCreate(TObject* Sender) {
    TChangeWizardForm::FormCreate(Sender);
    for (const int kind : {738, 491, 739, 166}) HesapTipiCombo->Items()->Add(GetIdText(kind));
    // Without MerkezMi the company range is hidden but still filled below, so Kolaykisitlar
    // restricts such a session to the current company as well.
    for (TControl* control : std::initializer_list<TControl*>{sirket1_L, sirket1, sirket1Reh, sirket2, sirket2Reh})
        control->SetVisible(PayrollSession().MerkezMi);
    sirket1->SetText(CurrentCompany());
    sirket2->SetText(CurrentCompany());
}

// Fills each query and its list box from the same list in the same order, so that a position in
// the list box is also the position of the field in the query.
void TPHizliDegForm::NameColumns(const QString& table, const QList<Column>& otherRestricted,
                                 const QList<Column>& changed) {
    const auto name = [](TXQuery& query, TListBox& captions, const QString& from, const QList<Column>& columns) {
        QStringList names;
        for (const Column& column : columns) {
            names.append(column.name.toString());
            // A text number other than 0 wins over the caption.
            captions.Items()->Add(column.textNo ? GetIdText(column.textNo) : column.caption.toString());
        }
        // The condition is never true: the query brings no rows, only the names and types of its
        // fields.
        query.SQL()->SetText(Sql(u"select %1 from %2 where 1=2", Raw(names.join(u',')), Raw(from)));
    };
    // The positions here are those of the enum: isyeri 0, sicilno 1, hesapkodu 4, and from there
    // without a gap up to detay_kod at 11. A column inserted among these would make the first page
    // restrict the wrong field.
    const QList<Column> restricted = {
        {u"isyeri", 579},      {u"sicilno", 580},   {u"adi", 581},      {u"soyadi", 582},    {u"hesapkodu", 583},
        {u"grupkodu", 584},    {u"kod_1", 585},     {u"kod_2", 586},    {u"kod_3", 587},     {u"kod_4", 588},
        {u"kod_5", 589},       {u"detay_kod", 590}, {u"ucreti", 591},   {u"ucretturu", 592}, {u"giristarihi", 593},
        {u"cikistarihi", 594}, {u"sskno", 595},     {u"sskdurum", 596}, {u"sendikano", 597}};
    HizliDeg_TName = table;
    Kisit_TName = u"SICILAYOTR"_s;
    // The additional columns go to the end, so they don't shift the fixed positions. Restrictions
    // are read from SICILAYOTR whichever table is changed.
    name(*Kisit_Query, *SahaLB1, Kisit_TName, restricted + otherRestricted);
    name(*HizliDeg_Query, *SahaLB2, table, changed);
}

void TPHizliDegForm::FormShow(TObject* Sender) {
    TChangeWizardForm::FormShow(Sender);
    ShowButtons();
}

void TPHizliDegForm::FormClose(TObject*, TCloseAction& Action) { FreeOnClose(*this, Action); }

void TPHizliDegForm::KeyDown(quint16& key, TShiftState shift) {
    TBasisZelForm::KeyDown(key, shift);
    PickEmployeeByKey(*this, key, shift);
}

// The general restrictions take effect only when their page is left, so the change can't be started from that page.
void TPHizliDegForm::ShowButtons() {
    TChangeWizardForm::ShowButtons();
    // During editing the state that the inherited method gave the buttons stays.
    if (IsEditing()) return;
    const TTabSheet* page = HizDegPageControl->ActivePage();
    PriorBtn->SetEnabled(page != GenelTabSheet);
    NextBtn->SetEnabled(page != ChangeTabSheet);
    ChangeBtn1->SetEnabled(page != GenelTabSheet);
}

void TPHizliDegForm::HizDegPageControlChanging(TObject* Sender, bool& AllowChange) {
    TChangeWizardForm::HizDegPageControlChanging(Sender, AllowChange);
    // The active page is still the one being left here. The restrictions are rebuilt each time the
    // first page is left, even if nothing was edited on it, but not when the inherited handler has
    // refused the change of page.
    if (AllowChange && HizDegPageControl->ActivePage() == GenelTabSheet && Kisit_Query->Active()) Kolaykisitlar();
}

void TPHizliDegForm::HizDegPageControlChange(TObject*) { ShowButtons(); }

void TPHizliDegForm::PriorBtnClick(TObject*) {
    HizDegPageControl->SelectNextPage(false);
    // The buttons depend on the active page, so they are set after the switch.
    ShowButtons();
}

void TPHizliDegForm::NextBtnClick(TObject*) {
    HizDegPageControl->SelectNextPage(true);
    ShowButtons();
}

void TPHizliDegForm::sicilno1Exit(TObject*) { FillRangeEnd(*sicilno1, *sicilno2); }

// Either end may be missing: with only the first company filled the result is a single ISYERI >=
// condition. An edit with nothing but blanks counts as empty.
QString TPHizliDegForm::RehberIsyeriKisit() const {
    QStringList bounds;
    if (const QString first = sirket1->Text().trimmed(); !first.isEmpty()) bounds.append(Sql(u"ISYERI >= %1", first));
    if (const QString last = sirket2->Text().trimmed(); !last.isEmpty()) bounds.append(Sql(u"ISYERI <= %1", last));
    return bounds.join(u" AND ");
}

// The lookups are built anew at each click, so they follow the companies typed at that moment and
// the current month. The table below then ties each button to its edit and lookup.
void TPHizliDegForm::RehberClick(TObject* Sender) {
    const CompanyMonth month = CompanyMonth::Current();
    // Takes the lookup by value and returns the restricted copy. The permitted rows and the given
    // condition apply even when no company is named.
    const auto ofCompanies = [this](TLookup lookup, const QString& condition) {
        const QString companies = RehberIsyeriKisit();
        lookup.restriction = PermittedRowsCondition() + u" and "_s + condition;
        if (!companies.isEmpty()) lookup.restriction += u" and "_s + companies;
        return lookup;
    };
    const auto groups = [](const QString& table, int title) {
        return CodeLookup(table, u"GRUP_KOD"_s, u"GRUP_ISIM"_s, title);
    };
    const TLookup companies{.table = u"SIRKET"_s,
                            .columns = {{u"ISYERI"_s, u"İşyeri"_s, ftString}, {u"UNVAN"_s, u"Ünvan"_s, ftString}},
                            .title = u"Şirket Rehberi"_s};
    // Employees who left before the first day of the current month are not offered.
    TLookup employees =
        ofCompanies(CodeLookup(u"SICIL"_s, u"SICILNO"_s, u"ADI"_s, 387), HasNotLeftBefore(month.FirstDay()).text);
    employees.columns.push_back({u"SOYADI"_s, GetIdText(280), ftString});
    const TLookup wageCodes = ofCompanies(CodeLookup(u"HESAP"_s, u"HESAPKODU"_s, u"HESAPACIK"_s, 286),
                                          Sql(u"yil = %1 and ay = %2 and ayici = 0", month.year, month.month));
    const std::tuple<TObject*, TZelEdit*, TLookup> buttons[] = {
        {sirket1Reh, sirket1, companies},
        {sirket2Reh, sirket2, companies},
        {sicilno1Reh, sicilno1, employees},
        {sicilno2Reh, sicilno2, employees},
        {heskodReh, heskod, wageCodes},
        {grupkodReh, grupkod, groups(u"PERGRUP"_s, 337)},
        {kod1Reh, kod1, groups(u"PERKOD1"_s, 438)},
        {kod2Reh, kod2, groups(u"PERKOD2"_s, 439)},
        {kod3Reh, kod3, groups(u"PERKOD3"_s, 440)},
        {kod4Reh, kod4, groups(u"PERKOD4"_s, 441)},
        {kod5Reh, kod5, groups(u"PERKOD5"_s, 442)},
        {detaykoduReh, detaykodu, CodeLookup(u"DETACIK"_s, u"DETAYKOD"_s, u"ISIM"_s, 716)}};
    for (const auto& [button, edit, lookup] : buttons)
        if (button == Sender) PickInto(*edit, lookup);
}

// The text is recorded exactly as it goes into the list, since Kolaykisitlar and Conditions
// recognise a restriction of the first page by its text alone.
void TPHizliDegForm::Restrict(RestrictionEntry entry) {
    entry.KisitText = ConditionOf(entry);
    generalConditions_.append(entry.KisitText);
    AddRestriction(entry);
}

// Both ends empty give no restriction. With only the last one, it takes the place of the first
// value of an IsAtMost entry; with only the first one, the entry is IsAtLeast; with both it is
// IsBetween.
void TPHizliDegForm::RestrictRange(int field, const QString& first, const QString& last) {
    if (first.isEmpty() && last.isEmpty()) return;
    if (first.isEmpty()) return Restrict({field, IsAtMost, last});
    Restrict({field, last.isEmpty() ? IsAtLeast : IsBetween, first, last});
}

void TPHizliDegForm::Kolaykisitlar() {
    // Must be found out before the two lists are cleared. An entry counts as added by hand when
    // its text was not made by the previous run; before the first run generalConditions_ is empty,
    // so any entry with a text counts.
    const bool dropsManualRestrictions = std::ranges::any_of(Restrictions, [this](const RestrictionEntry& entry) {
        return !entry.KisitText.isEmpty() && !generalConditions_.contains(entry.KisitText);
    });
    ClearRestrictions();
    generalConditions_.clear();
    RestrictRange(Company, sirket1->Text().trimmed(), sirket2->Text().trimmed());
    RestrictRange(EmployeeNumber, sicilno1->Text(), sicilno2->Text());
    int field = WageCode;
    for (const TZelEdit* code : {heskod, grupkod, kod1, kod2, kod3, kod4, kod5, detaykodu}) {
        if (!code->Text().isEmpty()) Restrict({field, IsLike, code->Text()});
        // Advances for empty codes too, since the position belongs to the edit: with heskod empty
        // and grupkod filled, the restriction still gets field 5.
        ++field;
    }
    // The clerk must know that his own restrictions are gone, or more employees would be changed than he expects.
    if (dropsManualRestrictions)
        ShowMessageBox(
            u"Kısıt listesi genel kısıtlara göre yenilendi; elle eklediğiniz kısıtlar silindi. Gerekiyorsa "
            "yeniden ekleyiniz."_s,
            InformationMessage);
}

// "Veya" makes a line an alternative to the line before it only. After a company or a restriction from the first page
// this works only for the same field, since "this company, or group A" would select everybody.
QStringList TPHizliDegForm::Conditions() const {
    QStringList conditions;
    const RestrictionEntry* before = nullptr;
    for (const RestrictionEntry& entry : Restrictions) {
        if (entry.KisitText.isEmpty()) continue;
        // A false AndOrs marks "Veya". The first line has nothing before it and so can't be an
        // alternative.
        const bool isAlternative = before && !entry.AndOrs &&
                                   (before->field == entry.field ||
                                    (before->field != Company && !generalConditions_.contains(before->KisitText)));
        // The previous condition is taken out and put back as part of the pair. Lines A, "veya" B,
        // "veya" C on one field become ((A OR B) OR C), a single item that the other conditions
        // are added to.
        conditions.append(isAlternative ? u'(' + conditions.takeLast() + u" OR "_s + entry.KisitText + u')'
                                        : entry.KisitText);
        // Lines without a text are skipped above, so this entry is the one behind the last
        // condition in the list.
        before = &entry;
    }
    return conditions;
}

// An empty answer accepts the value. For a column with fixed letters the value must be exactly one
// of them, so an empty value or a small letter is refused.
QString TPHizliDegForm::ObjectionTo(const QString& column, const QString& value) {
    const QString letters = AllowedLetters(column);
    if (letters.isEmpty() || (value.size() == 1 && letters.contains(value))) return {};
    // Splitting at an empty separator also yields empty parts at both ends, which are skipped:
    // "EH" is shown as "E, H".
    return u"Değer şunlardan biri olmalı: %1"_s.arg(letters.split(QString(), Qt::SkipEmptyParts).join(u", "));
}

void TPHizliDegForm::ChangeBtn2Click(TObject*) {
    QuickChange change{.month = CompanyMonth::Current()};
    // Added apart from the list of restrictions, so this filter holds whatever the list contains.
    if (!PayrollSession().MerkezMi) change.conditions.append(BuildWorkplaceFilter());
    change.conditions += Conditions();
    for (const ChangeEntry& entry : ConfirmedChanges())
        change.assignments.append({UpperAscii(entry.ChangedField), entry.expression});
    RunBatch(*this, {.logKind = HizliDeg_TName}, [&](BatchRun& run) {
        // Change follows without an else, so RefuseQuietly has to leave the run by itself when
        // there is nothing to assign.
        if (change.assignments.isEmpty())
            RefuseQuietly(*ChangeLB, u"Değiştireceğiniz bilgiyi seçip yeni değerini giriniz."_s);
        Change(run, change);
    });
}

#include "moc_p_hizli_deg_form.cpp"
