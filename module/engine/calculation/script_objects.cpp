/*
 * Gives payroll formulas named, read-only access to the records of a running calculation. Each
 * script class wraps a pointer to one record and describes its properties in a member table, which
 * pairs a script name with a getter. A formula's read goes through that table to the getter, which
 * fetches the value from the record at that moment. The list of lines works the same way, but its
 * indexed item hands out a further object for a single line. Nothing is copied up front, so the
 * records have to stay in place while a script holds these objects.
 */
#include "module/engine/calculation/script_objects.h"

#include "framework/foundation/type_library.h"

namespace {

constexpr QStringView MonthId = u"{480610AC-6EF6-4DD6-94DC-6F7346133D06}";
constexpr QStringView InputsId = u"{CA4DC607-039D-452F-B238-3A2BCD83D7E5}";
constexpr QStringView LineId = u"{86D0DF9C-DB4F-48B2-B1E0-2E9DB07C917D}";
constexpr QStringView LinesId = u"{32725FEE-A178-4D8F-A4D6-36BD8992978D}";
// Every interface id that a constructor below passes to RecordObject has its entry here, under the
// one library id that RecordObject passes for all of them. Keep the two in step when adding a
// class.
const TypeLibraryEntry entries[] = {
    {PayrollLibraryId, MonthId}, {PayrollLibraryId, InputsId}, {PayrollLibraryId, LineId}, {PayrollLibraryId, LinesId}};

// Turns a pointer to a field into a getter for the member tables. The getter takes the
// RecordObject base, so it fits any script class that wraps the same record type.
template <class Record, class Value>
auto FieldGetter(Value Record::*field) {
    // The lambda captures which field to read, not its value. A formula that reads a property
    // twice can therefore see two values if the calculation has changed the field in between. The
    // value is returned as a copy, so the script gets no way to write to the record.
    return [field](const RecordObject<Record>& self) { return self.Data().*field; };
}
// Overload resolution prefers this more specialized template for char fields such as ssk_durum, so
// formulas get a text that they can compare with a letter instead of a character code.
template <class Record>
auto FieldGetter(char Record::*field) {
    // The result has exactly one character: 'E' becomes "E", and a zero char becomes a text
    // holding one null character, not an empty text.
    return [field](const RecordObject<Record>& self) { return QString(QLatin1Char(self.Data().*field)); };
}
// Dates need a getter under a name of their own, since FieldGetter would accept a TDateTime field
// too and return it without marking it as a date.
template <class Record>
auto DateGetter(TDateTime Record::*field) {
    // A date of zero is passed on as a date like any other. The calculation treats a Cikistar of
    // zero as no leaving date, so formulas have to test for that themselves.
    return [field](const RecordObject<Record>& self) { return Variant::Date(self.Data().*field); };
}

}  // namespace

// The record has no field for the SicilNo, so it is handed over separately and the object owns its
// copy. The record itself is held by pointer only, and Data() dereferences it without a test, so
// it must not be null.
TPuantajBilgileriCOM::TPuantajBilgileriCOM(const puantaj_record* Data, QString SicilNo)
    : RecordObject(Data, MonthId), FSicilNo(std::move(SicilNo)) {}
TKYKMGenelBilgiCOM::TKYKMGenelBilgiCOM(const Brut2NetMasR* Data) : RecordObject(Data, InputsId) {}
TKYKMDetayBilgiCOM::TKYKMDetayBilgiCOM(const Brut2NetTraR* Data) : RecordObject(Data, LineId) {}
// Holds the vector, not its elements, so lines added after the construction are counted and can be
// reached as well.
TKYKMDetayBilgileriCOM::TKYKMDetayBilgileriCOM(const std::vector<Brut2NetTraR>* List) : RecordObject(List, LinesId) {}

// What a formula reads here depends on how far the calculation has come. Amounts start at 0, and
// Istihkak and NetUcreti get their values in CalculateNetPay. Later steps such as
// CalculateAllowance and RoundNetPay still change the net pay.
const AutomationMembers& TPuantajBilgileriCOM::Members() const {
    // Built at the first call and then shared by all objects of the class. The getters must
    // therefore take the object from their parameter and never capture one. This holds for the
    // other three tables too.
    static const AutomationMembers members =
        MembersOf<TPuantajBilgileriCOM>(u"IPuantajBilgileri"_s)
            .Property(u"SSKNormalGun"_s, FieldGetter(&puantaj_record::ssk_norm_gun))
            .Property(u"SSKIzinGun"_s, FieldGetter(&puantaj_record::ssk_izin_gun))
            .Property(u"SSKTatilGun"_s, FieldGetter(&puantaj_record::ssk_tatil_gun))
            .Property(u"SSKToplamGun"_s, FieldGetter(&puantaj_record::toplam_gun))
            .Property(u"SSKArgeGun"_s, FieldGetter(&puantaj_record::arge_gun))
            .Property(u"SSKIsverenMatrahi"_s, FieldGetter(&puantaj_record::ssk_isvr_mat_hes))
            .Property(u"SSKIsverenIzinMatrahi"_s, FieldGetter(&puantaj_record::ssk_isvr_izin_hes))
            .Property(u"SSKIsverenPrimi"_s, FieldGetter(&puantaj_record::ssk_isvr))
            .Property(u"SSKIsverenOrani"_s, FieldGetter(&puantaj_record::ssk_isvr_oran))
            .Property(u"SSKIsciMatrahi"_s, FieldGetter(&puantaj_record::ssk_isci_mat_hes))
            .Property(u"SSKIsciIzinMatrahi"_s, FieldGetter(&puantaj_record::ssk_isci_izin_hes))
            .Property(u"SSKIsciPrimi"_s, FieldGetter(&puantaj_record::ssk_isci))
            .Property(u"SSKIsciOrani"_s, FieldGetter(&puantaj_record::ssk_isci_oran))
            .Property(u"Itibari"_s, FieldGetter(&puantaj_record::itibari))
            .Property(u"Arge"_s, FieldGetter(&puantaj_record::Arge))
            .Property(u"MadenIsverenMatrahi"_s, FieldGetter(&puantaj_record::maden_isvr_hes))
            .Property(u"MadenIsverenPrimi"_s, FieldGetter(&puantaj_record::maden_isvr))
            .Property(u"MadenOran"_s, FieldGetter(&puantaj_record::maden_oran))
            .Property(u"MadenIsciMatrahi"_s, FieldGetter(&puantaj_record::maden_isci_hes))
            .Property(u"MadenIsciPrimi"_s, FieldGetter(&puantaj_record::maden_isci))
            .Property(u"IsKazalariOrani"_s, FieldGetter(&puantaj_record::iskaz_oran))
            .Property(u"MadenGun"_s, FieldGetter(&puantaj_record::maden_gun))
            .Property(u"AnalikIsciPrimi"_s, FieldGetter(&puantaj_record::analik_isci))
            .Property(u"AnalikIsverenPrimi"_s, FieldGetter(&puantaj_record::analik_isvr))
            .Property(u"HastalikIsciPrimi"_s, FieldGetter(&puantaj_record::hastalik_isci))
            .Property(u"HastalikIsverenPrimi"_s, FieldGetter(&puantaj_record::hastalik_isvr))
            .Property(u"HastalikCirakIsciPrimi"_s, FieldGetter(&puantaj_record::hastcir_isci))
            .Property(u"HastalikCirakIsverenPrimi"_s, FieldGetter(&puantaj_record::hastcir_isvr))
            .Property(u"SGDPIsciPrimi"_s, FieldGetter(&puantaj_record::sgdp_isci))
            .Property(u"SGDPIsverenPrimi"_s, FieldGetter(&puantaj_record::sgdp_isvr))
            .Property(u"IssizlikIsciPrimi"_s, FieldGetter(&puantaj_record::isz_isci))
            .Property(u"IssizlikIsverenPrimi"_s, FieldGetter(&puantaj_record::isz_isvr))
            .Property(u"MalullukIsciPrimi"_s, FieldGetter(&puantaj_record::malul_isci))
            .Property(u"MalullukIsverenPrimi"_s, FieldGetter(&puantaj_record::malul_isvr))
            .Property(u"FiiliGun"_s, FieldGetter(&puantaj_record::fiili_gun))
            .Property(u"SSKToplamIzinGun"_s, FieldGetter(&puantaj_record::toplam_izin_gun))
            .Property(u"OzelIndirimMatrahi"_s, FieldGetter(&puantaj_record::ozel_indirim))
            .Property(u"SakatlikIndirimMatrahi"_s, FieldGetter(&puantaj_record::sak_indirim))
            .Property(u"GocmenIndirimMatrahi"_s, FieldGetter(&puantaj_record::goc_indirim))
            .Property(u"ToplamOzelKesinti"_s, FieldGetter(&puantaj_record::top_ozel_kes))
            .Property(u"ToplamYasalKesinti"_s, FieldGetter(&puantaj_record::top_yasal_kes))
            .Property(u"GelirVergisiMatrahi"_s, FieldGetter(&puantaj_record::gv_mat_hes))
            .Property(u"GelirVergisiTutari"_s, FieldGetter(&puantaj_record::gv_tut))
            .Property(u"VergiIadeMatrahi"_s, FieldGetter(&puantaj_record::vi_mat))
            .Property(u"SicilNo"_s, [](const TPuantajBilgileriCOM& self) { return self.SicilNo(); })
            .Property(u"Istihkak"_s, FieldGetter(&puantaj_record::istihkak))
            .Property(u"NetUcreti"_s, FieldGetter(&puantaj_record::net_ucret));
    return members;
}

// These are the values that the calculation starts from, not its results. KumuleGVMatrahi and
// KumuleGVTutari hold the income tax base and tax from before this month, while
// GelirVergisiMatrahi and GelirVergisiTutari of the month object hold those of the month itself.
// The child counts exist three times, plain and with the prefixes GV and SSK, and each reads a
// separate field.
const AutomationMembers& TKYKMGenelBilgiCOM::Members() const {
    static const AutomationMembers members =
        MembersOf<TKYKMGenelBilgiCOM>(u"IKYKMGenelBilgi"_s)
            .Property(u"HesapKodu"_s, FieldGetter(&Brut2NetMasR::hesapkodu))
            .Property(u"SSKTabi"_s, FieldGetter(&Brut2NetMasR::ssk))
            .Property(u"GVTabi"_s, FieldGetter(&Brut2NetMasR::gelir_vergisi))
            .Property(u"DamgaVergisiTabi"_s, FieldGetter(&Brut2NetMasR::damga))
            .Property(u"UcretNevi"_s, FieldGetter(&Brut2NetMasR::ucret_nevi))
            .Property(u"CocukAdedi"_s, FieldGetter(&Brut2NetMasR::cocuk_adedi))
            .Property(u"GirisTar"_s, DateGetter(&Brut2NetMasR::giristar))
            .Property(u"CikisTar"_s, DateGetter(&Brut2NetMasR::Cikistar))
            .Property(u"SSKDurum"_s, FieldGetter(&Brut2NetMasR::ssk_durum))
            .Property(u"Indirim"_s, FieldGetter(&Brut2NetMasR::indirim))
            .Property(u"IndirimDilekcesi"_s, FieldGetter(&Brut2NetMasR::ind_dilek))
            .Property(u"IndirimCinsi"_s, FieldGetter(&Brut2NetMasR::indirim_cinsi))
            .Property(u"SakatlikDerecesi"_s, FieldGetter(&Brut2NetMasR::sakatlik_drc))
            .Property(u"Gocmen"_s, FieldGetter(&Brut2NetMasR::gocmen))
            .Property(u"KumuleGVMatrahi"_s, FieldGetter(&Brut2NetMasR::gv_mat))
            .Property(u"KumuleGVTutari"_s, FieldGetter(&Brut2NetMasR::gv_kum))
            .Property(u"Ucreti"_s, FieldGetter(&Brut2NetMasR::Ucreti))
            .Property(u"IsciMemur"_s, FieldGetter(&Brut2NetMasR::Isci_Memur))
            .Property(u"GunlukSaat"_s, FieldGetter(&Brut2NetMasR::GS))
            .Property(u"OkulOncesiCocuk"_s, FieldGetter(&Brut2NetMasR::OKUL_ONCESI_COCUK))
            .Property(u"IlkokulCocuk"_s, FieldGetter(&Brut2NetMasR::ILKOKUL_COCUK))
            .Property(u"OrtaokulCocuk"_s, FieldGetter(&Brut2NetMasR::ORTA_COCUK))
            .Property(u"LiseCocuk"_s, FieldGetter(&Brut2NetMasR::LISE_COCUK))
            .Property(u"YuksekokulCocuk"_s, FieldGetter(&Brut2NetMasR::YUKSEK_COCUK))
            .Property(u"GVCocukAdedi"_s, FieldGetter(&Brut2NetMasR::GV_COCUK_ADEDI))
            .Property(u"GVOkulOncesiCocuk"_s, FieldGetter(&Brut2NetMasR::GV_OKUL_ONCESI_COCUK))
            .Property(u"GVIlkokulCocuk"_s, FieldGetter(&Brut2NetMasR::GV_ILKOKUL_COCUK))
            .Property(u"GVOrtaokulCocuk"_s, FieldGetter(&Brut2NetMasR::GV_ORTA_COCUK))
            .Property(u"GVLiseCocuk"_s, FieldGetter(&Brut2NetMasR::GV_LISE_COCUK))
            .Property(u"GVYuksekokulCocuk"_s, FieldGetter(&Brut2NetMasR::GV_YUKSEK_COCUK))
            .Property(u"SSKCocukAdedi"_s, FieldGetter(&Brut2NetMasR::SSK_COCUK_ADEDI))
            .Property(u"SSKOkulOncesiCocuk"_s, FieldGetter(&Brut2NetMasR::SSK_OKUL_ONCESI_COCUK))
            .Property(u"SSKIlkokulCocuk"_s, FieldGetter(&Brut2NetMasR::SSK_ILKOKUL_COCUK))
            .Property(u"SSKOrtaokulCocuk"_s, FieldGetter(&Brut2NetMasR::SSK_ORTA_COCUK))
            .Property(u"SSKLiseCocuk"_s, FieldGetter(&Brut2NetMasR::SSK_LISE_COCUK))
            .Property(u"SSKYuksekokulCocuk"_s, FieldGetter(&Brut2NetMasR::SSK_YUKSEK_COCUK))
            .Property(u"GVAile"_s, FieldGetter(&Brut2NetMasR::GV_AILE))
            .Property(u"SSKAile"_s, FieldGetter(&Brut2NetMasR::SSK_AILE))
            .Property(u"CalismaGunu"_s, FieldGetter(&Brut2NetMasR::CalismaGunu))
            .Property(u"SSKBelge"_s, FieldGetter(&Brut2NetMasR::SSK_BELGE))
            .Property(u"OzelSigortaMuafOran"_s, FieldGetter(&Brut2NetMasR::OZELSIGMUAFORAN))
            .Property(u"OzelSigortaMuafCarpan"_s, FieldGetter(&Brut2NetMasR::OZELSIGMUAFCARPAN))
            .Property(u"Neti"_s, FieldGetter(&Brut2NetMasR::Neti));
    return members;
}

// The property OzelSigortaBrutu reads the field `Sbrut`, and OzelSigortaSSKMuaf reads `OzelSigortaBrutu`. Stored
// formulas rely on these names.
const AutomationMembers& TKYKMDetayBilgiCOM::Members() const {
    // The compiler checks the field on the right but not the script name on the left, so a changed
    // name shows up only when a formula asks for it. KYKMAdi and Deger read the fields by which
    // the split ceiling month finds its lines of sickness and leave.
    static const AutomationMembers members =
        MembersOf<TKYKMDetayBilgiCOM>(u"IKYKMDetayBilgi"_s)
            .Property(u"Tip"_s, FieldGetter(&Brut2NetTraR::tip))
            .Property(u"SiraNo"_s, FieldGetter(&Brut2NetTraR::sira_no))
            .Property(u"Deger"_s, FieldGetter(&Brut2NetTraR::deger))
            .Property(u"Tutar"_s, FieldGetter(&Brut2NetTraR::tutar))
            .Property(u"Nakdi"_s, FieldGetter(&Brut2NetTraR::nakdi))
            .Property(u"SSKTabi"_s, FieldGetter(&Brut2NetTraR::ssk))
            .Property(u"SSKGun"_s, FieldGetter(&Brut2NetTraR::ssk_gun))
            .Property(u"GVTabi"_s, FieldGetter(&Brut2NetTraR::gv))
            .Property(u"DamgaVergisiTabi"_s, FieldGetter(&Brut2NetTraR::dv))
            .Property(u"GVMuafKisim"_s, FieldGetter(&Brut2NetTraR::gv_muaf))
            .Property(u"Carpan"_s, FieldGetter(&Brut2NetTraR::carpan))
            .Property(u"KYKMAdi"_s, FieldGetter(&Brut2NetTraR::kykm_adi))
            .Property(u"Carpan1"_s, FieldGetter(&Brut2NetTraR::carpan1))
            .Property(u"Maden"_s, FieldGetter(&Brut2NetTraR::Maden))
            .Property(u"SSKMuafCarpan"_s, FieldGetter(&Brut2NetTraR::MuafCarpan))
            .Property(u"SSKMuafOran"_s, FieldGetter(&Brut2NetTraR::MuafOran))
            .Property(u"OzelSigortaBrutu"_s, FieldGetter(&Brut2NetTraR::Sbrut))
            .Property(u"FiiliGuneDahil"_s, FieldGetter(&Brut2NetTraR::FiiliGuneDahil))
            .Property(u"GVMuafDegerleCarp"_s, FieldGetter(&Brut2NetTraR::GVMuafDegerCarp))
            .Property(u"OzelSigortaSSKMuaf"_s, FieldGetter(&Brut2NetTraR::OzelSigortaBrutu))
            .Property(u"UcreteDahil"_s, FieldGetter(&Brut2NetTraR::UcreteDahil));
    return members;
}

// Offers the number of lines and access to a line by its position, which together let a formula
// loop over the month.
const AutomationMembers& TKYKMDetayBilgileriCOM::Members() const {
    using Self = TKYKMDetayBilgileriCOM;
    static const AutomationMembers members =
        MembersOf<Self>(u"IKYKMDetayBilgileri"_s)
            .Property(u"DetaySayisi"_s, [](const Self& self) { return int(self.Data().size()); })
            .Item(u"Detay"_s, [](Self& self, int index) {
                // Positions start at 0: with three lines, 0 to 2 are valid, while 3 and -1 raise
                // the error. With an empty list every position does.
                if (index < 0 || size_t(index) >= self.Data().size())
                    throw EListError(u"List index out of bounds (%1)"_s.arg(index));
                // Each access creates a new object that points into the vector. The shared pointer
                // keeps that object alive but not the line behind it, so the vector must not grow
                // or be destroyed while a script still holds a line.
                return std::make_shared<TKYKMDetayBilgiCOM>(&self.Data()[size_t(index)]);
            });
    return members;
}
