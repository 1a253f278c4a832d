// The parameters of the suite's predefined jobs.

#include "framework/data/session_branch.h"
#include "framework/data/sql.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/settings.h"
#include "framework/foundation/thread_session.h"
#include "framework/messaging/tasks/scheduler_task.h"
#include "framework/services/parameter_cache.h"

namespace {

using Lookup = std::shared_ptr<TLookUpParam>;
using ChoiceNames = std::initializer_list<const char*>;

// --- Settings that enable parameters ---

bool HasSeveralFactories() {
    // One code besides '00000' is enough. With '00000' alone the count is 0 and the result false;
    // with '00000' and '01' the count is 1 and the result true.
    return ReadNumber(Sql(u"SELECT COUNT(DISTINCT FABRIKA_KODU) FROM URMSUBEDEPO %1 WHERE FABRIKA_KODU <> '00000'",
                          Raw(GetNoLockHint()))) > 0;
}

// Gives the first character of the column, so callers compare with a single letter. A null query
// gives an empty string, which matches none of the letters.
QString StockParameter(QStringView column) {
    const TXQuery* const parameters = OpenCachedParamQuery(PRM_STOK);
    return parameters ? parameters->FieldByName(column)->AsString().left(1) : QString();
}

// The product test comes first, so the stock parameter is not read when that test already rules
// the codes out.
bool UsesConfigurationCodes() { return !IsProductId2or3() && StockParameter(u"C_YEDEK5") == u"E"; }
bool IsHeadOffice() { return SessionBranch::Read().IsHeadOffice; }
// The row query runs only at the head office, because && stops at the first false operand. The
// session's own branch is excluded, so a single-branch company gets false.
bool HasBranches() {
    return IsHeadOffice() && HasRow(Sql(u"SELECT * FROM TBLSUBELER WHERE SUBE_KODU <> %1", SessionBranch::Read().Code));
}
// The whole text must be E here; unlike StockParameter, nothing cuts it to its first letter.
bool UsesUpperWorkOrders() { return ReadText(u"SELECT USTISEMRIKULLANIMI FROM URMPAR"_s) == u"E"_s; }
// Average is the fallback: any letter but F and L counts, and so does the empty string that
// StockParameter returns when it has no query.
bool CostsByAverage() {
    const QString method = StockParameter(u"C_YEDEK3");
    return method != u"F" && method != u"L";
}

// --- Look-ups ---

Lookup MakeLookup(const char* table, std::initializer_list<std::pair<const char*, const char*>> columns,
                  const QString& restriction = {}) {
    // The columns keep the order of the list. The result is shared, so one look-up can serve
    // several parameters.
    auto lookup = std::make_shared<TLookUpParam>(TLookUpParam{.FTableName = table, .FRestriction = restriction});
    for (const auto& [field, caption] : columns) lookup->AddLookUpColumn(field, caption);
    return lookup;
}

Lookup StockLookup() { return MakeLookup("STSABIT", {{"STOK_KODU", "Stok Kodu"}, {"STOK_ADI", "Stok Adı"}}); }
Lookup AccountLookup(const char* table = "CASABIT") {
    return MakeLookup(table, {{"CARI_KOD", "Cari Kodu"}, {"CARI_ISIM", "Cari İsim"}});
}
Lookup DocumentLookup(const char* table, const QString& restriction) {
    return MakeLookup(
        table, {{"FATIRS_NO", "Belge No"}, {"CARI_KODU", "Cari Kodu"}, {"CARI_ISIM", "Cari İsim"}, {"TARIH ", "Tarih"}},
        restriction);
}
// The kind must be a complete SQL condition, since the session's own condition is appended with
// AND. No brackets are added, so a kind with OR at its top level would need its own. The text is
// put together when the list is built and does not follow later session changes.
Lookup BranchDocumentLookup(const QString& kind) {
    Lookup lookup = DocumentLookup("FATREHBER", kind + u" AND "_s + Session().WhereXValue());
    lookup->AddLookUpColumn("ACIKLAMA", "Açıklama");
    return lookup;
}
Lookup InvoiceLookup() { return BranchDocumentLookup("FTIRSIP='1'"); }
// The restriction is an SQL condition that narrows the designs to the types fit for one kind of
// document.
Lookup DesignLookup(const char* restriction) {
    return MakeLookup("DIZAYNSABITREHBER",
                      {{"DIZAYNNO", "Dizayn No"}, {"DZNADI", "Dizayn Adı"}, {"DZNACIK", "Açıklama"}}, restriction);
}

// --- Building a list of parameters ---

struct Entry {
    // This is the same object that the job's list holds, so the methods below change the listed
    // parameter itself. An Entry can be copied or dropped without affecting the list.
    std::shared_ptr<TScheduleTaskParam> param;

    // Values are kept as text whatever the type of the parameter. A later call replaces the value
    // set by an earlier one or by the job's own method.
    Entry Is(const QString& value) { return Then(param->FVALUE, value); }
    Entry Is(int value) { return Is(QString::number(value)); }
    Entry On() { return Is("true"); }
    Entry EnabledIf(bool enabled) { return Then(param->fENABLED, enabled); }
    Entry From(const Lookup& lookup) { return Then(param->fLookupParam, lookup); }
    // Both names are written on each call, so leaving out the property stores an empty one.
    // InControl({}, "Text") does the reverse: it stores a property without a control name.
    Entry InControl(const QString& control, const QString& property = {}) {
        param->fVCLControlName = control;
        return Then(param->fVCLCONTROLPROPNAME, property);
    }

    // Value is deduced from both arguments, so the member and the new value must have exactly the
    // same type. The returned copy still points to the same parameter, which is what makes chains
    // such as Flag(...).On().EnabledIf(false) work.
    template <class Value>
    Entry Then(Value& member, const Value& value) {
        member = value;
        return *this;
    }
};

// Appends parameters to one list, in the order of the calls, and puts the same name before their
// keys. Passing a Job by value copies the reference and the name, so the copies still fill the
// same list. That list must outlive them.
class Job {
public:
    Job(TScheduleTaskParams& target, const char* name) : target_(target), name_(name) {}

    // The methods from here to Time fix the type together with a starting value of that type:
    // empty text, 0, false, today or the present time. Chain Is or On to replace it.
    Entry Text(const QString& key, const QString& caption) { return Add(key, caption, valstring, {}); }
    Entry Number(const QString& key, const QString& caption) { return Add(key, caption, valinteger, "0"); }
    Entry Flag(const QString& key, const QString& caption) { return Add(key, caption, valBoolean, "false"); }
    // Starts as today's date with no time of day, although the type is the one for date and time.
    Entry Moment(const QString& key, const QString& caption) {
        return Add(key, caption, valdatetime, DateToText(Today()));
    }
    Entry Day(const QString& key, const QString& caption) { return Add(key, caption, valDate, DateToText(Today())); }
    Entry Time(const QString& key, const QString& caption) {
        // Cuts the seconds off: a time written as 08:05:30 is kept as 08:05.
        return Add(key, caption, valTime, FormatDateTime(ProcessFormat().longTimeFormat, Now()).left(5));
    }
    // The names are numbered from 0. A null name leaves its number out.
    Entry Choice(const QString& key, const QString& caption, ChoiceNames names) {
        // Number presets "0", so the first name is the one chosen until Is picks another. The
        // value holds the position of the name, not its text.
        Entry entry = Number(key, caption);
        auto& choices = entry.param->fDEFFAULTVALUELIST.emplace();
        for (int number = 0; const char* name : names) {
            if (name) choices.emplace_back(number, name);
            // Counts outside the test, so a null name still uses up its number and the names after
            // it keep theirs.
            ++number;
        }
        return entry;
    }
    // The parameter is listed even when there is nothing to choose; it is then disabled and stays
    // at '00000'. Each call runs the query in HasSeveralFactories again.
    Entry Factory() { return Text("FabrikaKodu", "Fabrika Kodu").Is("00000").EnabledIf(HasSeveralFactories()); }
    // Both ends start as today, so the period covers a single day until they are changed.
    void Period(const QString& first, const QString& last) {
        Moment(first, "Başlangıç Tarihi");
        Moment(last, "Bitiş Tarihi");
    }

private:
    // Joins the job's name and the key with a dot: "MRP" and "BASTAR" give "MRP.BASTAR". The
    // parameter goes into the list before the Entry is returned, so what the caller chains
    // afterwards still reaches the listed object.
    Entry Add(const QString& key, const QString& caption, TScheduleTaskParamValueType type, const QString& value) {
        target_.push_back(std::make_shared<TScheduleTaskParam>(TScheduleTaskParam{.FKEY = name_ + u'.' + key,
                                                                                  .FVALUE = value,
                                                                                  .fValueType = type,
                                                                                  .FDescription = caption,
                                                                                  .fVCLCONTROLPROPNAME = {}}));
        return {target_.back()};
    }

    // A reference, not a copy: the parameters go straight into the caller's list.
    TScheduleTaskParams& target_;
    QString name_;
};

DateParts TodayParts() { return DecodeDate(Today()); }

// The position in these two lists is the value a parameter holds, so reordering or inserting names
// changes the meaning of calls such as Is(2), which now selects "Maliyet Muhasebesi Dışı".
const ChoiceNames CostKinds = {"Tümü", "Maliyet Muhasebesine Dahil", "Maliyet Muhasebesi Dışı"};
const ChoiceNames AccountKinds = {"Alış Hesabı", "Satış Hesabı", "Diğer Hesap 1", "Diğer Hesap 2", "Diğer Hesap 3"};

// --- Production ---

void AddPlanningParams(Job job) {
    job.Period("BaslangicTarihi", "BitisTarihi");
    job.Choice("PlanlamaTipi", "Planlama Tipi", {"Siparişe Göre", "Tahmine Göre"});
    job.Moment("BazTarihi", "Baz Tarihi");
    job.Moment("BaslangicOncesiSipTarih", "Başlangıç Öncesi Sipariş Tarihi");
    // Numbers start at 0, so 1 presets "Yarı Mamul".
    job.Choice("UrunTipi", "Ürün Tipi", {"Mamul", "Yarı Mamul", "Mamul + Yarı Mamul", "Tümü"}).Is(1);
    job.Text("Aciklama", "Açıklama");
    job.Flag("SadeceOnayliSiparisler", "Sadece Onaylı Siparişler");
    // Preset to true and then disabled: the list still carries the value, but it is marked as not
    // open to change.
    job.Flag("SiparisBazindaAyrim", "Sipariş Bazında Ayrım").On().EnabledIf(false);
    job.Text("BaslangicSiparisNo", "Başlangıç Sipariş No");
    job.Text("BitisSiparisNo", "Bitiş Sipariş No");
    job.Factory();
    job.Choice("Siparis", "Siparişler", {"Tümü", "Yurt İçi", "Yurt Dışı"});
    job.Number("SiparisRevizyonTutSaha", "Sipariş Revizyon Sahası");
}

void AddPlanningRunParams(Job job) {
    job.Period("BASTAR", "BITTAR");
    job.Flag("MinStokBak", "Asgari Stoğa Bakılsın");
    job.Flag("BakKont", "Bakiye Kontrolü");
    job.Flag("MamKont", "Mamul Kontrolü");
    job.Flag("IsEmriKont", "İş Emri Kontrolü");
    job.Flag("SipKont", "Sipariş Kontrolü");
    job.Flag("TalepKontrol", "Talep Kontrolü");
    // When configuration codes are not in use, this flag and the next stay in the list as false
    // and disabled. The set of keys therefore does not depend on the settings.
    job.Flag("GnlYapKodDestek", "Genel Yapılandırma Kodu Desteği").EnabledIf(UsesConfigurationCodes());
    job.Flag("YapKodKontrol", "Yapılandırma Kodu Kontrolü").EnabledIf(UsesConfigurationCodes());
    job.Flag("EslesenMevcutBelgeMiktarArttir", "Eşleşen Belgenin Miktarı Artırılsın");
    job.Flag("IleriTarihliBelgelerledeEsles", "İleri Tarihli Belgelerle de Eşleşsin");
    job.Flag("IsEmriRecetesiKontrolEdilsin", "İş Emri Reçetesi Kontrol Edilsin");
    job.Flag("BaslangicTarihindenOncekiBelgelerDahilEdilsin", "Başlangıçtan Önceki Belgeler Dahil Edilsin");
    job.Flag("PlanliSiparisIcinIsEmriAcilmasin", "Planlı Sipariş İçin İş Emri Açılmasın");
    job.Flag("BelgeEslesmedeKumulasyonKontrol", "Belge Eşleşmede Kümülasyon Kontrolü");
    job.Flag("KapasiteKullanimlariKontrolEdilsin", "Kapasite Kullanımları Kontrol Edilsin");
    job.Flag("KapasiteDengelemeYapilsin", "Kapasite Dengeleme Yapılsın").On();
    // The preset 3 is the last name, "Bölünmesin", so the needs are not split unless another
    // choice is made.
    job.Choice("KapasiteIhtiyaclariBolunsun", "Kapasite İhtiyaçları Bölünsün",
               {"Günlük", "Haftalık", "Aylık", "Bölünmesin"})
        .Is(3);
    job.Text("VardiyaPlanNo", "Vardiya Plan No");
    job.Flag("FazlaMesaiKullanilsin", "Fazla Mesai Kullanılsın").On();
    job.Factory();
    job.Flag("Detayli", "Detaylı").On().EnabledIf(false);
    // This parameter and the next are listed with empty text and disabled, so their keys exist
    // without a value.
    job.Text("IsEmrHaricNoBas", "Hariç Tutulacak İlk İş Emri").EnabledIf(false);
    job.Text("IsEmrHaricNoBit", "Hariç Tutulacak Son İş Emri").EnabledIf(false);
}

void AddProductionPlanningParams(Job job) {
    // The control and property names are plain strings here, so the compiler does not check them.
    // A control that is renamed must be renamed here too.
    job.Moment("IsEmriTeslimTarihiAralikAlt", "İlk Teslim Tarihi").InControl("dtpIsemriTesTarBas", "DateTime");
    job.Moment("IsEmriTeslimTarihiAralikUst", "Son Teslim Tarihi").InControl("dtpIsemriTesTarBit", "DateTime");
    job.Day("BaslangicTarihi", "Başlangıç Tarihi");
    // The start is split over two parameters: the date above and this time in hours and minutes.
    // Neither holds the full moment alone.
    job.Time("BaslangicSaati", "Başlangıç Saati");
    job.Text("ModelAdi", "Model Adı").Is("Varsayılan Model").InControl("cbb1", "Value");
    // Factory returns its Entry, so this job can add a control to the shared parameter. The
    // property is a dotted path here, not a single name.
    job.Factory().InControl("PlantControl", "lPlantCode.Text");
    job.Flag("TamamiTransferEdilmisIslerGetirilsin", "Tamamı Transfer Edilmiş İşler Getirilsin")
        .InControl("chkRezerveGetir", "Checked");
    job.Flag("UAKKaydiBulunanIslerGetirilsin", "Üretim Akış Kaydı Bulunan İşler Getirilsin")
        .InControl("chkUAKliIsemriGetir", "Checked");
    job.Text("SqlKisit", "İleri Kısıt").InControl("vwkstInv", "FullData");
    // Offers 0 and 2. Dropping the null name would turn "Planlama Sonuçları" into 1 and change
    // what a value of 2 selects.
    job.Choice("IsEmriKaynagiTipi", "İş Emri Kaynağı", {"İş Emirleri", nullptr, "Planlama Sonuçları"});
    job.Flag("MrpSonucGuncelle", "Planlama Sonuçları Güncellensin");
}

void AddPurchaseOrderParams(Job job) {
    job.Factory();
    job.Text("Oturum", "Oturum");
    job.Text("SaticiKoduKisit", "Satıcı Kodu Kısıtı").From(AccountLookup());
    job.Text("SaticiIleriKisit", "Satıcı İleri Kısıtı");
    job.Flag("IhtiyaclarinTumSaticilariGetirilsin", "İhtiyaçların Tüm Satıcıları Getirilsin");
    job.Choice("SaticiKoduBosIhtiyaclar", "Satıcısı Olmayan İhtiyaçlar", {"Dahil", "Hariç", "Yalnız Bunlar"});
    job.Text("MrpIleriKisit", "Planlama İleri Kısıtı");
    job.Text("StokIleriKisit", "Stok İleri Kısıtı");
    job.Text("SiparisBaslangicNo", "Sipariş Başlangıç No");
    job.Day("SiparisKayitTarihi", "Sipariş Kayıt Tarihi");
    job.Flag("SiparisleriBildirimTarihineAc", "Siparişler Bildirim Tarihine Açılsın");
    job.Text("StokKodu", "Stok Kodu").From(StockLookup());
    job.Text("YapKod", "Yapılandırma Kodu");
    job.Text("SaticiKodu", "Satıcı Kodu").From(AccountLookup());
    job.Flag("StokDepoKullan", "Stoğun Deposu Kullanılsın");
    job.Number("StokDepoKodu", "Depo Kodu");
    job.Flag("MevcutMrpYedeklensin", "Mevcut Planlama Yedeklensin");
    job.Choice("GruplamaSecenegi", "Gruplama", {"Yok", "Satıcıya Göre", "Stoğa Göre", "Tarihe Göre", "Süreye Göre"});
    job.Number("GrupDetaySure", "Gruplama Süresi");
    // Tells how to read the number in GrupDetaySure: 0 for days, 1 for weeks, 2 for months. The
    // preset is days.
    job.Choice("GrupDetaySureTipi", "Gruplama Süresi Birimi", {"Gün", "Hafta", "Ay"});
}

void AddWorkOrderParams(Job job) {
    job.Factory();
    job.Text("Oturum", "Oturum");
    job.Text("StokKodu", "Stok Kodu").From(StockLookup());
    job.Text("StokIleriKisit", "Stok İleri Kısıtı");
    job.Text("YapKod", "Yapılandırma Kodu");
    job.Text("MrpIleriKisit", "Planlama İleri Kısıtı");
    job.Text("IsEmriSeriKodu", "İş Emri Seri Kodu").Is("I");
    job.Text("FasonSeriKodu", "Fason Seri Kodu").Is("F");
    job.Day("KayitTarihi", "Kayıt Tarihi");
    job.Flag("ReceteSaklansin", "Reçete Saklansın");
    job.Number("GirisDepoKodu", "Giriş Depo Kodu");
    job.Flag("GirisIcinStokDepoKullan", "Giriş İçin Stoğun Deposu Kullanılsın");
    job.Number("CikisDepoKodu", "Çıkış Depo Kodu");
    job.Flag("CikisIcinStokDepoKullan", "Çıkış İçin Stoğun Deposu Kullanılsın");
    job.Flag("MevcutMrpYedeklensin", "Mevcut Planlama Yedeklensin");
    job.Flag("IhtiyacCikarilmayanBelgelerKapatilsin", "İhtiyaç Çıkarılmayan Belgeler Kapatılsın");
    // Disabled unless URMPAR holds E for upper work orders. The value is then still 0, "Yok", so a
    // disabled choice means no grouping.
    job.Choice("IsEmriGruplamaSecenegi", "İş Emri Gruplama",
               {"Yok", "Mamule Göre", "Siparişe Göre", "Günlük", "Haftalık", "Aylık"})
        .EnabledIf(UsesUpperWorkOrders());
}

void AddOpenRecipeParams(Job job) {
    // One look-up object serves both ends of the range. A change made through one parameter, such
    // as an added column, would show in the other.
    const Lookup stocks = StockLookup();
    job.Text("BaslangicMamul", "Başlangıç Mamul Kodu").From(stocks);
    job.Text("BitisMamul", "Bitiş Mamul Kodu").From(stocks);
    job.Text("RevizyonNo", "Revizyon No")
        .From(MakeLookup("PLANLANAN_BILDEG", {{"REVIZYONNO", "Revizyon No"}, {"PLANLANAN_TARIH", "Planlanan Tarih"}}));
    job.Choice("BilesenSirasi", "Bileşen Sırası", {"Sıra No", "Stok Kodu"});
}

// --- Costs and accounts ---

void AddStockCostingParams(Job job) {
    job.Period("BasTarih", "BitTarih");
    // On at the start here, whereas AddCostAccountingParams offers the same key with false.
    job.Flag("YillikIslemYapilacak", "Yıllık İşlem Yapılacak").On();
    job.Flag("SubelerDahil", "Şubeler Dahil");
    job.Flag("SubeBazMaliyetHesapla", "Şube Bazında Maliyet Hesaplansın");
    job.Number("MaliyetMerkezSubeKodu", "Maliyet Merkezi Şube Kodu");
    // Replaces the 0 that Number would leave, so the preset is one round.
    job.Number("DonguSayisi", "Döngü Sayısı").Is(1);
    job.Flag("SatIadeDonemORtFiyDegerlen", "Satış İadeleri Dönem Ortalamasıyla Değerlensin");
    job.Flag("EkMaliyetDagitim", "Ek Maliyet Dağıtımı").On();
    job.Flag("SerbestDagitimlarDahilEdilmesin", "Serbest Dağıtımlar Dahil Edilmesin");
    job.Flag("YapKodBazindaMaliyet", "Yapılandırma Kodu Bazında Maliyet").EnabledIf(UsesConfigurationCodes());
    // Keeps the preset 0, "Tümü", while the two transfer jobs below start from 2.
    job.Choice("TurKisitlamasi", "Tür Kısıtlaması", CostKinds);
}

void AddCostAccountingParams(Job job) {
    // Month and year start as the current ones. The month is written without a leading zero, so
    // March is "3" and not "03".
    job.Number("AyKodu", "Ay").Is(TodayParts().month);
    job.Number("YilKodu", "Yıl").Is(TodayParts().year);
    job.Flag("YillikIslemYapilacak", "Yıllık İşlem Yapılacak");
    job.Flag("HazirlikYapilacak", "Hazırlık Yapılacak").On();
    job.Flag("MahsupOlusturulacak", "Mahsup Oluşturulacak");
    job.Flag("FarkMahsupOlusturulacak", "Fark Mahsubu Oluşturulacak");
    job.Number("FarkMahsupAyKodu", "Fark Mahsubu Ayı").Is(1);
    job.Number("PaylastirmaHasTutar", "Paylaştırma Hassasiyeti").Is("0.000001");
    job.Number("GenelSafhaSayisi", "Genel Safha Sayısı").Is(5);
}

// Counts from 1, unlike Choice: a count of 2 adds KOD1 and KOD2, and a count of 0 adds nothing.
// The job comes by reference, and the codes land after whatever the caller has added so far.
void AddStockCodes(Job& job, int count) {
    for (int i = 1; i <= count; ++i) job.Text(u"KOD%1"_s.arg(i), u"Kod-%1"_s.arg(i));
}

void AddStockCostListParams(Job job) {
    job.Text("StokKodu", "Stok Kodu").From(StockLookup()).InControl("STOK_KODU__1", "Text");
    job.Text("GrupKodu", "Grup Kodu");
    // Is replaces the preset of Moment, so the two dates span the current calendar year from 1
    // January to 31 December instead of a single day.
    job.Moment("Tarih1", "Başlangıç Tarihi").Is(DateToText(EncodeDate(TodayParts().year, 1, 1)));
    job.Moment("Tarih2", "Bitiş Tarihi").Is(DateToText(EncodeDate(TodayParts().year, 12, 31)));
    job.Flag("SubelerDahilEdilsin", "Şubeler Dahil");
    AddStockCodes(job, 2);
}

void AddCurrencyConversionParams(Job job) {
    job.Number("YilKodu", "Yıl").Is(TodayParts().year);
    // Both ends of the month range start as the current month, so the preset covers one month of
    // the current year.
    job.Number("AyKoduBas", "Başlangıç Ayı").Is(TodayParts().month);
    job.Number("AyKoduBit", "Bitiş Ayı").Is(TodayParts().month);
    job.Day("BazTarihi", "Baz Tarihi");
    job.Flag("SubelerDahil", "Şubeler Dahil");
}

void AddCostingParams(Job job) {
    job.Period("BaslangicTarihi", "BitisTarihi");
    // Open to change only when the costing method is neither F nor L. For those two it stays
    // listed as false.
    job.Flag("SatIadeIgnore", "Satış İadeleri Dikkate Alınmasın").EnabledIf(CostsByAverage());
    // Asks for more than AddBranchesFlag does: besides being the head office, there must be a row
    // for another branch.
    job.Flag("SubeDahil", "Şubeler Dahil").EnabledIf(HasBranches());
    // A text parameter given a number: the int version of Is stores "1", and the type stays text.
    job.Text("SafhaAdedi", "Safha Adedi").Is(1);
    // Stores the property name alone and leaves the control name empty.
    job.Text("StokKodu", "Stok Kodu").From(StockLookup()).InControl({}, "Text");
    job.Text("GrupKodu", "Grup Kodu");
    AddStockCodes(job, 5);
}

void AddAccountingTransferParams(Job job) {
    // A text month with its leading zero, always preset to January, while the year beside it
    // follows the calendar. Compare AddCostAccountingParams, where the month is a number and
    // starts as the current one.
    job.Text("Ay", "Ay").Is("01");
    job.Text("Yil", "Yıl").Is(TodayParts().year);
    job.Number("Gun", "Gün").Is(1);
    job.Text("Aciklama", "Açıklama");
    job.Text("GrupKod1", "Grup Kodu-1");
    job.Text("GrupKod2", "Grup Kodu-2");
    job.Text("FisNo1", "Fiş No-1");
    job.Text("FisNo2", "Fiş No-2");
    job.Flag("KirilimliAktar", "Kırılımlı Aktarılsın");
    job.Flag("SubelerDahil", "Şubeler Dahil").EnabledIf(HasBranches());
    job.Flag("MamParDahil", "Mamul Parçaları Dahil");
    job.Choice("HesapTipi", "Hesap Tipi", AccountKinds);
    // Presets "Maliyet Muhasebesi Dışı", the third of CostKinds.
    job.Choice("TurKisit", "Tür Kısıtlaması", CostKinds).Is(2);
}

void AddMovementTransferParams(Job job) {
    job.Text("Yil", "Yıl").Is(TodayParts().year);
    job.Text("Ay", "Ay").Is("01");
    job.Choice("TurKisit", "Tür Kısıtlaması", CostKinds).Is(2);
    job.Choice("MuhTipi", "Muhasebeleştirme Tipi", {"Detaylı", "Kümüle"});
    job.Flag("MuhtelifTipHarDahEt", "Muhtelif Hareketler Dahil Edilsin");
    job.Flag("EntBilMerkezdeOlus", "Entegrasyon Bilgileri Merkezde Oluşsun");
    job.Text("FarkTransferMuhKodu", "Transfer Farkı Muhasebe Kodu");
    // Both account choices use the same list of names and start at 0, "Alış Hesabı", so an
    // outgoing account of another kind has to be picked.
    job.Choice("CikisHesapTipi", "Çıkış Hesap Tipi", AccountKinds);
    job.Choice("AlisHesapTipi", "Alış Hesap Tipi", AccountKinds);
}

// --- Electronic documents, each with a full and a short set of parameters ---

void AddDocumentBoxParams(Job job, bool datesOnly) {
    job.Moment("BasTarih", "Başlangıç Tarihi").InControl("dtFatBegin");
    job.Moment("BitTarih", "Bitiş Tarihi").InControl("dtFatEnd");
    // The short form ends here with the two dates. The full form adds the type and the flag for
    // all branches.
    if (datesOnly) return;
    // Carries the preset 2 while disabled, so the value travels with the job but is not offered
    // for change.
    job.Number("BelgeBoxType", "Tip").Is(2).EnabledIf(false);
    job.Flag("TumSubeler", "Tüm Şubeler").InControl("chbTumSubeler");
}

// Adds four pairs of first and last values: document number, date, account and project. The caller
// supplies the look-up for the numbers, because the table and its condition differ by kind of
// document; the rest is the same for all of them.
void AddDocumentRanges(Job& job, const Lookup& papers) {
    job.Text("BasBelgeNo", "Başlangıç Belge No").From(papers);
    job.Text("BitBelgeNo", "Bitiş Belge No").From(papers);
    job.Period("BasTarihi", "BitTarihi");
    // Reads CARIANA in place of the default table of AccountLookup, with the same two columns.
    const Lookup accounts = AccountLookup("CARIANA");
    job.Text("BasCariKod", "Başlangıç Cari Kodu").From(accounts);
    job.Text("BitCariKod", "Bitiş Cari Kodu").From(accounts);
    const Lookup projects =
        MakeLookup("PROJE", {{"PROJE_KODU", "Proje Kodu"}, {"PROJE_ACIKLAMA", "Açıklama"}}, "TUR = 'M'");
    // Read once and used for both ends, so the two project parameters are enabled or disabled
    // together.
    const bool tracksProjects = Session().Proje_Uygulamasi() == u'E';
    job.Text("BasProjeKodu", "Başlangıç Proje Kodu").From(projects).EnabledIf(tracksProjects);
    job.Text("BitProjeKodu", "Bitiş Proje Kodu").From(projects).EnabledIf(tracksProjects);
}

// This helper and the ones after it keep the key and caption of a parameter identical across the
// document kinds. Each appends at the point of its call, so moving a call moves the parameter in
// the list.
void AddApiTableFlag(Job& job) { job.Flag("ApiAratabloMu", "Ara Tablodan Alınsın"); }
void AddBranchesFlag(Job& job) { job.Flag("SubelerDahil", "Şubeler Dahil").EnabledIf(IsHeadOffice()); }
void AddSumLinesFlag(Job& job) { job.Flag("KalemlerKumule", "Kalemler Kümüle Edilsin"); }
// Always disabled, because the settings that would allow it belong to another module.
void AddDeliveryAccountFlag(Job& job) { job.Flag("TeslimCari", "Teslim Carisi Kullanılsın").EnabledIf(false); }
// The designs argument is an SQL condition on the design type, such as DIZAYNTIPI='99'. It goes
// unchanged into the restriction of the look-up.
void AddPrintingParams(Job& job, const char* designs) {
    job.Text("DizaynNo", "Dizayn No").From(DesignLookup(designs));
    job.Flag("DovizliDegerBas", "Dövizli Değerler Basılsın").On();
}

// The short set leaves out e-mail sending, branches, summed lines, line discounts and printing.
// The tests on full are spread out so that the parameters of both sets keep the same relative
// order.
void AddArchiveInvoiceParams(Job job, bool full) {
    AddApiTableFlag(job);
    if (full) job.Flag("GonderimSekliEPosta", "E-Posta ile Gönderilsin");
    job.Flag("InternetTipliFatura", "İnternet Satışı Faturası");
    AddDocumentRanges(job, InvoiceLookup());
    if (full) {
        AddBranchesFlag(job);
        AddSumLinesFlag(job);
        job.Flag("SatirdaIskDikkatAlma", "Satır İskontosu Dikkate Alınmasın");
    }
    AddDeliveryAccountFlag(job);
    if (full) AddPrintingParams(job, "DIZAYNTIPI BETWEEN '100' AND '101'");
}

void AddElectronicInvoiceParams(Job job, bool full) {
    AddApiTableFlag(job);
    job.Choice("EFatBelgeTip", "Belge Tipi", {"Satış Faturası", "İade Faturası"});
    job.Flag("DisTicaretModulunden", "Dış Ticaret Modülünden");
    AddDocumentRanges(job, InvoiceLookup());
    // Belongs to both sets here, whereas archive invoices have it in the full set alone.
    AddBranchesFlag(job);
    if (full) {
        // The starting value comes from a program parameter, read when the list is built. The flag
        // with the same key in AddArchiveInvoiceParams starts as false.
        job.Flag("SatirdaIskDikkatAlma", "Satır İskontosu Dikkate Alınmasın")
            .Is(ReadPrgParamFlag("EFATURA", "SATIRDA_ISKONTO_DIKKATE_ALMA") ? "True" : "False");
        job.Flag("SiparisBas", "Sipariş Bilgisi Basılsın");
        job.Flag("BedelsizIhracat", "Bedelsiz İhracat");
        AddSumLinesFlag(job);
    }
    AddDeliveryAccountFlag(job);
    if (full) AddPrintingParams(job, "DIZAYNTIPI='99'");
}

void AddDispatchNoteParams(Job job, bool full) {
    AddApiTableFlag(job);
    job.Choice("EIrsBelgeTip", "Belge Tipi",
               {"Satış İrsaliyesi", "Alış İadesi", "Depo Transferi", "Şube Transferi", "Ambar Çıkışı", "Fason"});
    job.Flag("FaturalanmisIrsaliyeler", "Faturalanmış İrsaliyeler");
    // The condition consists of terms joined by AND, so the session's condition can follow it
    // without brackets.
    AddDocumentRanges(job, BranchDocumentLookup("EBELGE='1' and FTIRSIP in ('3','8')"));
    AddBranchesFlag(job);
    if (full) {
        job.Flag("SiparisBas", "Sipariş Bilgisi Basılsın");
        job.Flag("FiyatBilgiBas", "Fiyat Bilgisi Basılsın");
        AddSumLinesFlag(job);
    }
    AddDeliveryAccountFlag(job);
    if (full) AddPrintingParams(job, "DIZAYNTIPI='104'");
}

void AddProducerReceiptParams(Job job, bool full) {
    // Uses DocumentLookup directly, so neither the session's condition nor the ACIKLAMA column is
    // added, unlike the other document kinds.
    AddDocumentRanges(job, DocumentLookup("MUSTAHSI", "EBELGE='1'"));
    // The branches flag is added once in either set, but at a different place: before the document
    // type in the full set, after it in the short one.
    if (full) AddBranchesFlag(job);
    job.Choice("EMustBelgeTip", "Belge Tipi",
               {"Müstahsil Makbuzu", "Alış Faturası", "Alış İrsaliyesi", "Gider Pusulası"});
    // Ends the short set. The lines below need no test of their own, because only the full set
    // gets there.
    if (!full) return AddBranchesFlag(job);
    AddSumLinesFlag(job);
    AddPrintingParams(job, "DIZAYNTIPI='105'");
}

// --- Maintenance ---

void AddExchangeRateParams(Job job) {
    job.Moment("DovizTarihi", "Döviz Tarihi");
    job.Flag("GununTarihiniKullan", "Günün Tarihi Kullanılsın").On();
}

void AddStockMovementCheckParams(Job job) {
    // Shared by both ends of the range; the controls differ by their suffix, __1 for the first
    // code and __2 for the last.
    const Lookup stocks = StockLookup();
    job.Text("BaslangicStokKodu", "Başlangıç Stok Kodu").From(stocks).InControl("STOK_KODU__1", "Text");
    job.Text("BitisStokKodu", "Bitiş Stok Kodu").From(stocks).InControl("STOK_KODU__2", "Text");
}

void AddAccountMovementCheckParams(Job job) {
    job.Text("CariKod", "Cari Kodu").From(AccountLookup()).InControl("CariKodControl", "Text");
}

void AddIndexMaintenanceParams(Job job) {
    job.Text("TableName", "Tablo Adı");
    job.Flag("UpdateStats", "İstatistikler Güncellensin").On();
}

void AddJournalCheckParams(Job job) {
    job.Flag("SubeDahil", "Şubeler Dahil");
    // Takes the year from the session, not from the calendar as the costing jobs do, so the two
    // can differ.
    job.Number("YilKodu", "Yıl").Is(Session().SirketYili());
}

void AddBankCodeParams(Job job) {
    // The Entry is kept in a variable because the branch parameter is tied to it at the end.
    const Entry bank = job.Text("BankaAnaKodu", "Banka Kodu")
                           .From(MakeLookup("TCMBANASABIT", {{"BANKAKODU", "Banka Kodu"}, {"BANKAADI", "Banka Adı"}},
                                            "BANKAKODU<>'*****'"));
    const Entry branch = job.Text("BankaSubeKodu", "Şube Kodu")
                             .From(MakeLookup("TCMBSUBESABITOTR",
                                              {{"SUBEKODU", "Şube Kodu"},
                                               {"SUBEADI", "Şube Adı"},
                                               {"BANKAKODU", "Banka Kodu"},
                                               {"BANKAADI", "Banka Adı"},
                                               {"DURUMACIK", "Durum"}},
                                              "SUBEKODU<>'*****'"));
    // Ties the branch to the bank: the filter names the bank parameter and the field BANKAKODU,
    // which is also a column of the branch look-up. The entries are const, but that covers the
    // pointers and not the parameters behind them. Sharing the pointer also keeps the bank
    // parameter alive as long as the branch needs it.
    branch.param->fFilterParam = bank.param;
    branch.param->fFilterFieldName = "BANKAKODU";
}

void AddAnonymisationParams(Job job) {
    // The preset 2 is "Tümü", so both kinds of record are covered unless one is picked.
    job.Choice("KayitTipi", "Kayıt Tipi", {"Cari", "Kişi", "Tümü"}).Is(2);
    job.Text("Kod", "Kod");
    job.Flag("Kilitlensin", "Kilitlensin").InControl("cbKilit", "Checked");
}

void AddBankMovementCheckParams(Job job) {
    job.Text("BnkHesKod", "Banka Hesap Kodu")
        .From(MakeLookup("BNKHESSABITOTR", {{"ZELHESKODU", "Hesap Kodu"}}))
        .InControl({}, "Text");
}

}  // namespace

// Appends to the target and does not clear it, so a second call with the same list would repeat
// the keys. A number without a case leaves the list as it was.
void TScheduleTaskSettings::SetDefaultParams(int predefinedType, TScheduleTaskParams& target) {
    // The name given here becomes the first part of each key of the job, as in
    // "eArPrm.BasBelgeNo". Changing it changes all keys of that job.
    const auto job = [&target](const char* name) { return Job(target, name); };
    switch (predefinedType) {
        case 1: return AddPlanningParams(job("MrpParam"));
        case 2: return AddPlanningRunParams(job("MRP"));
        case 3: return AddStockCostingParams(job("Stokmaliyet"));
        case 4: return AddCostAccountingParams(job("MaliyetMuhasebesi"));
        case 5: return AddExchangeRateParams(job("Doviz"));
        case 6: return AddStockMovementCheckParams(job("StokHareketKontrol"));
        case 7: return AddProductionPlanningParams(job("Iup"));
        case 8:
        case 25:
        // Three numbers share one set of keys; 25 gets the dates alone, while 8 and 26 get the
        // full set.
        case 26: return AddDocumentBoxParams(job("EBelge"), predefinedType == 25);
        case 11: return AddAccountMovementCheckParams(job("CariHareketKontrol"));
        case 12: return AddIndexMaintenanceParams(job("DbIndexMaintance"));
        case 14: return AddJournalCheckParams(job("YevmiyeKontrol"));
        // A job with one parameter is built in place. The Entry it yields is not needed, since the
        // parameter is already in the list.
        case 15: job("VersionCheck").Flag("Download", "Yeni Sürüm İndirilsin"); return;
        case 16: return AddBankCodeParams(job("BankaKodGunc"));
        case 18: return AddAnonymisationParams(job("KVKKAnonimlestirme"));
        case 19: return AddStockCostListParams(job("stkmal"));
        case 20: return AddPurchaseOrderParams(job("SipPrm"));
        case 21: return AddWorkOrderParams(job("IsEmPrm"));
        case 22: return AddCurrencyConversionParams(job("MuhasebeDovizCevrim"));
        case 24: return AddOpenRecipeParams(job("AcikReceteAnalizi"));
        case 29:
        // From here to 36 the numbers come in pairs under one name: the first of each pair asks
        // for the full set, the second for the short one.
        case 30: return AddArchiveInvoiceParams(job("eArPrm"), predefinedType == 29);
        case 31:
        case 32: return AddElectronicInvoiceParams(job("eInvPrm"), predefinedType == 31);
        case 33:
        case 34: return AddDispatchNoteParams(job("eDisPrm"), predefinedType == 33);
        case 35:
        case 36: return AddProducerReceiptParams(job("eProPrm"), predefinedType == 35);
        case 38: return AddCostingParams(job("prmMal"));
        case 39: return AddAccountingTransferParams(job("prmMuh"));
        // Shares its name with job 39, so keys such as "prmMuh.Yil" and "prmMuh.TurKisit" occur in
        // both. A key alone does not tell which of the two jobs it belongs to.
        case 40: return AddMovementTransferParams(job("prmMuh"));
        case 41: return AddBankMovementCheckParams(job("prmBnkHarKont"));
        case 42: job("prmGosterge").Text("GostergeKodu", "Gösterge Kodu"); return;
        default: return;
    }
}
