#include "module/pension/frm_bem_katilim.h"

#include "framework/controls/zel_bit_button.h"
#include "module/common/employee_identity.h"
#include "module/common/employments.h"
#include "module/common/payroll_numbers.h"
#include "module/common/questions.h"
#include "module/common/row_dates.h"
#include "module/pension/pension_companies.h"
#include "module/shell/payroll_lookups.h"
#include "module/shell/table_editor_parts.h"
#include "platform/controls/menu.h"

#include "module/pension/frm_bem_katilim.form.inc"

namespace {

const ProgramForm<TfrmBEMKatilim> registration;

const QString BirthDateMissingText = u"Personelin doğum tarihi girilmelidir."_s;

bool ReadCard(TXQuery& card, const QString& employee) {
    return card.RecSQL(TXQuery::SQLWithNoLock(
        Sql(u"SELECT SICILNO, ADI, SOYADI, DOG_TARIH, MERNISNO, GIRISTAR, CIKISTAR FROM SICIL WHERE ISYERI = %1 AND "
            "SICILNO = %2",
            CurrentCompany(), employee)));
}

}  // namespace

void TfrmBEMKatilim::FormCreate(TObject*) {
    constexpr int rate = 206, amount = 491;
    SetItemCaptions(*katkitipi->Items(), {rate, amount});
    for (int reason = NotEnded; reason <= OtherReason; ++reason) bitnedeni->Items()->Add(CaptionOf(EndReason(reason)));
    XGBemKatilim->MenuItem()->Item(2)->SetVisible(false);
    EditTable({.source = DSBemKatilim,
               .select = u"Select * From BemKatilimEkr Where "_s + BuildWorkplaceFilter(),
               .list = XGBemKatilim,
               .newRow = {{u"ISYERI"_s, CurrentCompany()},
                          {u"KATKITIPI"_s, int(ByRate)},
                          {u"FONTIPI"_s, 0},
                          {u"BITNEDENI"_s, int(NotEnded)},
                          {u"STATUS"_s, int(NewParticipation)}},
               .firstField = SicilNo});
    SetActiveControl(SicilNo);
}

Participation TfrmBEMKatilim::Shown() const {
    return {Text(Row(), u"SICILNO"), StoredDate(Row(), u"BASTARIH"), StoredDate(Row(), u"BITTARIH"),
            Text(Row(), u"SIGORTASIRKETI")};
}

// A new period can be stored as soon as it has a start date, since all other fields are proposed.
bool TfrmBEMKatilim::HasUnsavedInput() {
    return TTableEditorForm::HasUnsavedInput() || (IsNewRow() && IsDateSet(Shown().start));
}

void TfrmBEMKatilim::QBemKatilimAfterInsert(TObject*) {
    Row().FieldByName(u"DEGERI")->SetAsFloat(PensionScheme().rate);
    Row().FieldByName(u"SIGORTASIRKETI")->SetAsString(DefaultPensionCompany());
}

void TfrmBEMKatilim::DSBemKatilimDataChange(TObject*, TField* Field) {
    if (!QBemKatilim->Active()) return;
    const auto is = [Field](QStringView column) { return Field && SameName(Field->FieldName, column); };
    if (!Field || is(u"SICILNO")) ShowEmployee();
    if (!Field || is(u"SIGORTASIRKETI"))
        nesigortasirketiIsmi->SetText(PensionCompanyName(Shown().pensionCompany).value_or(QString()));
    if (is(u"BASTARIH")) SetCollectionMonth(u"BASTARIH", u"TAHBASYIL", u"TAHBASAY");
    if (is(u"BITTARIH")) SetCollectionMonth(u"BITTARIH", u"TAHBITYIL", u"TAHBITAY");
}

void TfrmBEMKatilim::ShowEmployee() {
    TXQuery card(nullptr);
    const bool found = ReadCard(card, Shown().employee);
    const TDateTime birth = found ? StoredDate(card, u"DOG_TARIH") : 0;
    neAdSoyad->SetText(found ? NameOf(card) : QString());
    neDogumTarihi->SetText(IsDateSet(birth) ? DateToText(birth) : QString());
    neTCKimlikNo->SetText(found ? Text(card, u"MERNISNO") : QString());
}

void TfrmBEMKatilim::SetCollectionMonth(QStringView date, QStringView year, QStringView month) {
    const TDateTime day = StoredDate(Row(), date);
    const YearMonth collection = IsDateSet(day) ? YearMonth::Of(day) : YearMonth();
    Row().FieldByName(year)->SetValue(collection.year);
    Row().FieldByName(month)->SetValue(collection.month);
}

// --- Fields ---

void TfrmBEMKatilim::SicilNoExit(TObject*) {
    if (SicilNo->TypedKey().isEmpty() || SicilNo->TypedKey() == Shown().employee) return;
    TXQuery card(nullptr);
    if (!ReadCard(card, SicilNo->TypedKey()))
        RefuseQuietly(*SicilNo, u"%1 sicil numaralı personel yok."_s.arg(SicilNo->TypedKey()));
    if (!IsDateSet(StoredDate(card, u"DOG_TARIH"))) RefuseQuietly(*SicilNo, BirthDateMissingText);
    const QString number = Text(card, u"SICILNO");
    SicilNo->SetTypedKey(number);
    if (const auto start = StartOfOpenParticipation(number))
        ShowRow({{u"ISYERI"_s, CurrentCompany()}, {u"SICILNO"_s, number}, {u"BASTARIH"_s, Variant::Date(*start)}});
}

void TfrmBEMKatilim::NRSicilNoClick(TObject*) {
    TLookup insured = EmployeeLookup();
    insured.restriction = PensionScheme().InsuredCondition();
    PickInto(*SicilNo, insured);
}

void TfrmBEMKatilim::NRsigortasirketiClick(TObject*) { PickInto(*sigortasirketi, PensionCompanyLookup()); }

void TfrmBEMKatilim::sigortasirketiExit(TObject*) {
    if (Row().Modified() && !Shown().pensionCompany.isEmpty()) CheckPensionCompany();
}

void TfrmBEMKatilim::CollectionMonthExit(TObject* Sender) {
    if (Row().Modified()) CheckMonth(dynamic_cast<TDBNEdit&>(*Sender));
}

// --- Storing ---

void TfrmBEMKatilim::CheckPensionCompany() {
    if (!PensionCompanyName(Shown().pensionCompany))
        RefuseQuietly(*sigortasirketi, u"Tanımlı bir sigorta şirketinin kodunu giriniz."_s);
}

void TfrmBEMKatilim::CheckMonth(TDBNEdit& month) {
    if (month.Field()->AsInteger() < 0 || month.Field()->AsInteger() > 12)
        RefuseQuietly(month, u"Tahsilat ayını 1 ile 12 arasında giriniz."_s);
}

void TfrmBEMKatilim::CheckEmployee(const PensionScheme& scheme) {
    TXQuery card(nullptr);
    const QString employee = Shown().employee;
    const bool isKnown = ReadCard(card, employee);
    const auto work = Employments::Of(scheme.month.Employee(employee)).LatestBegunBy(scheme.month.LastDay());
    if (!isKnown || !work)
        RefuseQuietly(
            *SicilNo,
            u"Bu sicil numarasıyla %1 sonuna kadar işe giren yok. Numarayı ve işe giriş tarihini kontrol ediniz."_s.arg(
                scheme.month.Caption()));
    const TDateTime birth = StoredDate(card, u"DOG_TARIH");
    if (!IsDateSet(birth)) Refuse(*SicilNo, BirthDateMissingText);
    if (!IsValidTCKimlikNo(Text(card, u"MERNISNO")))
        Refuse(*SicilNo, u"Personelin tc kimlik numarası doğrulanamadı."_s);
    if (scheme.IsTooOld(birth, work->entry) &&
        !Agrees(u"Personel 45 yaşını doldurmuş. Devam etmek istiyor musunuz?"_s)) {
        SicilNo->SetFocus();
        Abort();
    }
}

void TfrmBEMKatilim::CheckPeriod() {
    const Participation period = Shown();
    if (!IsDateSet(period.start)) RefuseQuietly(*bastarih, GetIdText(EmptyFieldText));
    if (const auto exit = FindExitBefore(period.employee, period.start))
        Refuse(*bastarih,
               u"Personel %1 tarihinde işten ayrılmış. Başlangıç tarihi daha sonra olamaz."_s.arg(DateToText(*exit)));
    // An employee has only one open period. Deleting the end date of an earlier period would make a second one, just as
    // a new period would.
    if (const auto open = StartOfOpenParticipation(period.employee);
        open && (IsNewRow() || (!IsDateSet(period.end) && *open != period.start)))
        Refuse(*SicilNo,
               u"Bitiş tarihi boş olan bireysel emeklilik tanımı vardır.\r\nYeni bir tanımlama yapamazsınız!"_s);
    if (SharesMonthWithOtherPensionCompany(period))
        Refuse(*SicilNo,
               u"Bu personel için başka bir sigorta şirketi üzerinden bireysel emeklilik tanımı yapamazsınız!"_s);
    if (IsNewRow() && BeginsBeforeAnotherEnds(period))
        Refuse(*SicilNo, u"Başlangıç tarihi en son verilen bitiş tarihinden büyük olmalıdır."_s);
    // An earlier period can still be corrected, but must not overlap a later one: both would deduct the same month.
    if (const auto other = FindStartOfOverlapping(period))
        Refuse(
            *bittarih,
            u"Bu tarihler, personelin %1 tarihinde başlayan öteki katılımıyla çakışıyor. Tarihleri düzeltiniz."_s.arg(
                DateToText(*other)));
    if (!IsDateSet(period.end)) return;
    if (period.start >= period.end) Refuse(*bittarih, u"Bitiş tarihi başlangıç tarihinden büyük olmalıdır."_s);
    if (Count(Row(), u"BITNEDENI") < LeftEmployment) RefuseQuietly(*bitnedeni, u"Bitiş nedenini seçiniz."_s);
}

void TfrmBEMKatilim::SetStatusByEndDate() {
    TField& status = *Row().FieldByName(u"STATUS");
    if (IsDateSet(Shown().end)) {
        if (status.AsInteger() != EndedByIntegration) status.SetValue(int(Ended));
        return;
    }
    if (Count(Row(), u"BITNEDENI") != NotEnded) Row().FieldByName(u"BITNEDENI")->SetValue(int(NotEnded));
    if (status.AsInteger() == Ended) status.SetValue(int(Reopened));
    // Rows that other programs wrote may have no status.
    if (status.AsInteger() < NewParticipation || status.AsInteger() > EndedByIntegration)
        status.SetValue(int(NewParticipation));
}

void TfrmBEMKatilim::QBemKatilimBeforePost(TObject*) {
    const PensionScheme scheme;
    CheckEmployee(scheme);
    CheckPensionCompany();
    CheckPeriod();
    const Contribution own{ContributionKind(Count(Row(), u"KATKITIPI") == ByAmount), Amount(Row(), u"DEGERI")};
    const double least = scheme.MinimumContribution(own.kind);
    if (own.value <= 0) RefuseQuietly(*degeri, u"Katkı değeri sıfırdan büyük olmalı."_s);
    if (own.IsAboveWage()) RefuseQuietly(*degeri, u"Katkı oranı en çok 100 olabilir."_s);
    // The minimum contribution rises with the minimum wage. A lower contribution that was agreed earlier stays valid
    // for its period.
    if (own.value < least && !HasStoredContribution(Shown(), own))
        RefuseQuietly(*degeri, u"Katkı değeri en az %1 olmalı."_s.arg(FloatToText(least)));
    CheckMonth(*TAHBASAY);
    CheckMonth(*TAHBITAY);
    SetStatusByEndDate();
}

#include "moc_frm_bem_katilim.cpp"
