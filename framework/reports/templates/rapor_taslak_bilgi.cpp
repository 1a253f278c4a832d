/*
 * Holds a report template and saves it in two main rows: one in the shared RAPFORDATA table with
 * the selection, and one in TBLRAPORTASLAK with rights, dates, layout and custom columns. SaveToDB
 * writes the shared row first, since the template row stores its number RapForDataSirano. The
 * template's key Inckeyno must exist before blobs, authorised users and the default can be
 * written. The selection and the custom columns are read at first use and then kept, while
 * LoadLayout reads the layout on request.
 */
#include "framework/reports/templates/rapor_taslak_bilgi.h"

#include <QBuffer>

#include "framework/data/blob_transfer.h"
#include "framework/data/conn_transactions.h"
#include "framework/data/connection_helpers.h"
#include "framework/data/record_writer.h"
#include "framework/data/sql.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/thread_session.h"
#include "framework/reports/templates/rap_for_data.h"
#include "framework/reports/user_columns/user_defined_report_fields_manager.h"
#include "platform/components/guarded.h"
#include "platform/runtime/clock.h"
#include "platform/runtime/string_list.h"
#include "platform/services/json.h"

namespace {

constexpr int FirstMenuProgram = 7000;

bool IsGeneralLine() { return Session().ZelvarPrg() == npProf; }
QString ToFlagText(bool on) { return on ? u"E"_s : u"H"_s; }

// Stores the values in the row with that key, or in a new row if there is none. Returns the key.
int StoreRow(const QString& table, const QString& sequence, const QString& keyField, int key,
             const RecordWriter::Values& values) {
    TXQuery row(nullptr);
    row.TableName = table;
    row.MasterFields()->Add(keyField);
    row.RightChecking = false;
    // A key whose row no longer exists leads to an insert too, so the returned key can differ from
    // the one passed. Callers must keep the returned one.
    if (key == 0 || !row.RecSQL(Sql(u"SELECT * FROM %1 WHERE %2 = %3", Raw(table), Raw(keyField), key)))
        return RecordWriter(table, sequence).Insert(values);
    row.Edit();
    for (const auto& [name, value] : values) row.FieldByName(name)->SetValue(value);
    row.Post();
    return key;
}

// Writing empties data and sets YTL4 to NULL, so a caller that still needs the bytes must pass a
// copy.
void ReadOrWriteOnSorgu(int number, bool writes, QByteArray& data) {
    TXQuery login(nullptr);
    login.SwitchMultiLogin(u"ZELVAR"_s);
    RapForDataBlob(Sql(u"SIRANO=%1", number), u"ONSORGU"_s, login, true, nullptr, writes, data);
}

// Every view except the grid gives the pivot field. Callers must rule out rvtSheet first, as it
// has no layout field.
QString LayoutField(TRaporViewType view) { return view == rvtGrid ? u"GRIDLAYOUT"_s : u"PIVOTLAYOUT"_s; }

}  // namespace

QString YetkilendirmeTipiToStr(TRaporTaslakYetkilendirmeTipi type) {
    constexpr int reportModule = 14;
    switch (type) {
        case tytBanaOzel: return GetTextById(6471, reportModule);
        case tytTumKullanicilar: return GetIdText(-5699);
        case tytGrupBazinda: return GetTextById(6472, reportModule);
        case tytKullaniciBazinda: return GetTextById(6473, reportModule);
    }
    return {};
}

// Takes user, module, program, company and branch from the current session. Code that loads a
// stored template must overwrite them.
TRaporTaslakBilgi::TRaporTaslakBilgi(TRaporTaslakTipi kind) {
    const TBasisClass& session = Session();
    RaporTaslakTipi = kind;
    KullaniciNo = RapForDataKulno = session.Zelvar_User();
    ModulNo = session.Zelvar_Modul();
    ProgramNo = session.Zelvar_Program();
    RapForDataPrgno = session.ZelvarPrgId();
    RapForDataSirket = GetRapForDataCompany();
    RapForDataSube = session.GetValue();
    RapForDataTarih = Now();
    RapForDataYtl1 = session.YTLSirket();
}

TRaporTaslakBilgi::~TRaporTaslakBilgi() = default;

// Loads the selection now if it wasn't read yet, so that the copy has its own bytes. The column
// manager isn't copied, because its callbacks point to this object; the copy creates one when
// asked.
std::unique_ptr<TRaporTaslakBilgi> TRaporTaslakBilgi::Clone() {
    auto copy = std::make_unique<TRaporTaslakBilgi>(RaporTaslakTipi);
    static_cast<RaporTaslakValues&>(*copy) = *this;
    copy->onSorgu_ = RapForDataOnSorgu();
    return copy;
}

QString TRaporTaslakBilgi::VarsayilanTaslakEkr() const {
    constexpr int yes = -1558, no = -1559;
    return GetIdText(VarsayilanTaslak ? yes : no);
}

bool TRaporTaslakBilgi::IsOfSameReport(const TRaporTaslakBilgi& other) const {
    if (RaporTaslakTipi != other.RaporTaslakTipi) return false;
    // Module reports are told apart by report number, the other kind by module and program
    // together. ClearOtherDefaults makes the same distinction in SQL, so change both together.
    return RaporTaslakTipi == rttModulRaporlari ? RapForDataRapno == other.RapForDataRapno
                                                : ModulNo == other.ModulNo && ProgramNo == other.ProgramNo;
}

bool TRaporTaslakBilgi::MayUserChange() const { return Session().AdminMi() || KullaniciNo == Session().Zelvar_User(); }

// Leaves out the selection, the layout and the custom columns. The dates are parsed again after
// Serialize so that they are nested as JSON instead of a quoted text; without dates the value is
// null.
Json TRaporTaslakBilgi::ToJson() const {
    return {{"YetkilendirmeTipi", YetkilendirmeTipi},
            {"VarsayilanTaslak", VarsayilanTaslak},
            {"YetkiliKullanicilar", YetkiliKullanicilar},
            {"Inckeyno", Inckeyno},
            {"RapForDataSirano", RapForDataSirano},
            {"RapForDataPrgno", RapForDataPrgno},
            {"RapForDataSirket", RapForDataSirket},
            {"RapForDataSube", RapForDataSube},
            {"RapForDataRapno", RapForDataRapno},
            {"RapForDataKulno", RapForDataKulno},
            {"RapForDataTarih", DateToIso(RapForDataTarih)},
            {"RapForDataAciklama", RapForDataAciklama},
            {"RapForDataYtl1", RapForDataYtl1},
            {"RapForDataYtl2", RapForDataYtl2},
            {"RapForDataYtl3", RapForDataYtl3},
            {"RapForDataYtl4", RapForDataYtl4},
            {"KullaniciNo", KullaniciNo},
            {"ModulNo", ModulNo},
            {"ProgramNo", ProgramNo},
            {"ModulAd", ModulAd},
            {"ProgramAd", ProgramAd},
            {"KullaniciAdi", KullaniciAdi},
            {"RaporTaslakTipi", RaporTaslakTipi},
            {"ModulRaporunaEkle", ModulRaporunaEkle},
            {"ModulRaporunaEklenecekModulNo", ModulRaporunaEklenecekModulNo},
            {"ModulRaporunaEklenecekProgNo", ModulRaporunaEklenecekProgNo},
            {"GrupAciklama", GrupAciklama},
            {"DinamikTarih", DinamikTarih ? ParseJson(DinamikTarih->Serialize()) : Json()},
            {"SubelerOrtak", SubelerOrtak},
            {"WebNavigatorRaportId", WebNavigatorRaportId},
            {"RaporViewType", RaporViewType}};
}

// --- Blobs ---

QByteArray& TRaporTaslakBilgi::RapForDataOnSorgu() {
    // Returns the kept bytes themselves, so a change made through the reference goes into the next
    // save. A template without a number gives an empty selection and doesn't touch the database.
    if (onSorgu_) return *onSorgu_;
    QByteArray stored;
    if (RapForDataSirano != 0) ReadOrWriteOnSorgu(RapForDataSirano, false, stored);
    return onSorgu_.emplace(stored);
}

std::optional<QByteArray> TRaporTaslakBilgi::ReadBlob(const QString& field) const {
    QBuffer content;
    content.open(QIODevice::ReadWrite);
    const QString select = Sql(u"SELECT * FROM RAPORTASLAK WHERE INCKEYNO = %1", Inckeyno);
    if (!TransferBlobField(select, field, &content, BlobDirection::Read)) return std::nullopt;
    return content.data();
}

// Uses the thread's connection, because another one doesn't see a row that is still being saved.
void TRaporTaslakBilgi::WriteBlob(const QString& field, const QByteArray& content) const {
    // The row must exist already, because an UPDATE with an unknown key changes nothing. That is
    // why SaveRaporTaslak calls this only after StoreRow has returned the key.
    const QString update = Sql(u"UPDATE TBLRAPORTASLAK SET %1 = ? WHERE INCKEYNO = %2", Raw(field), Inckeyno);
    RefuseWhenReadOnly(update);
    TXQuery login(nullptr);
    login.OpenForTestConnection();
    const Variant parameters[] = {content};
    login.DataBase()->Execute(update, parameters);
}

void TRaporTaslakBilgi::LoadLayout() {
    // Layout belongs to the current RaporViewType only. After a change of the view it must be
    // loaded or set again, or saving would put the grid's layout into the pivot field.
    Layout = RaporViewType == rvtSheet ? std::nullopt : ReadBlob(LayoutField(RaporViewType));
}

TUserDefinedReportFieldsManager* TRaporTaslakBilgi::UserDefinedReportFieldsManager() {
    // Returns null outside the general line unless a manager exists, so callers must check the
    // result.
    if (columns_ || !IsGeneralLine()) return columns_.get();
    const QString stored = QString::fromLatin1(ReadBlob(u"CUSTOMCOLUMN"_s).value_or(QByteArray()));
    try {
        // SaveCustomColumns stores the form that Serialize(true) gives. Text that starts with a
        // brace is read with the flag off instead.
        columns_ = TUserDefinedReportFieldsManager::Deserialize(stored, !stored.startsWith(u'{'));
    } catch (const Exception&) {  // the user must define the columns again
    }
    if (!columns_) columns_ = std::make_unique<TUserDefinedReportFieldsManager>();
    // The callbacks capture this object, so it must stay at its address as long as the manager is
    // used. Each saved item is written at once, without waiting for SaveToDB.
    columns_->OnSaveItem = [this] { SaveCustomColumns(); };
    columns_->OnDeleteItem = [this] {
        ExecuteSql(Sql(u"UPDATE TBLRAPORTASLAK SET CUSTOMCOLUMN = NULL WHERE INCKEYNO = %1", Inckeyno));
    };
    return columns_.get();
}

void TRaporTaslakBilgi::SaveCustomColumns() const {
    // If the columns were never asked for, nothing is written and the stored ones stay. Latin-1
    // must match the conversion used for reading.
    if (columns_) WriteBlob(u"CUSTOMCOLUMN"_s, columns_->Serialize(true).toLatin1());
}

// --- Saving ---

// The table that all companies share can't be part of the company's transaction. So it is written first: a row that
// exists only there is no template.
bool TRaporTaslakBilgi::SaveToDB(bool inTransaction) {
    // Both keys are remembered because saving overwrites them. After a failure the object must not
    // refer to rows that were undone.
    const int key = Inckeyno, number = RapForDataSirano;
    try {
        SaveRapForData();
        std::optional<ConnTransaction> together;
        if (inTransaction) together.emplace();
        SaveRaporTaslak();
        if (YetkilendirmeTipiListelimi()) SaveYetkililer();
        SaveVarsayilan();
        if (together) together->Commit();
        return true;
    } catch (const Exception& error) {
        LastError = error.Message();
    }
    // Without a transaction of its own, this leaves the rows written so far and the new keys as
    // they are; undoing them is up to the caller.
    if (!inTransaction) return false;
    // A changed number means that a new shared row was inserted. If it went from 0 to 52, row 52
    // is deleted here and the number becomes 0 again. A row that was only updated stays, with its
    // new content.
    if (RapForDataSirano != number)
        Guarded(
            [&] { ExecuteSql(Sql(u"DELETE FROM %1 WHERE SIRANO = %2", Raw(RapForDataTable()), RapForDataSirano)); });
    Inckeyno = key;
    RapForDataSirano = number;
    return false;
}

void TRaporTaslakBilgi::SaveRapForData() {
    // A copy, because writing empties its buffer and the kept selection is still needed for Clone
    // and later saves. The blob goes last, since its UPDATE needs the row that StoreRow makes.
    QByteArray selection = RapForDataOnSorgu();
    RapForDataSirano = StoreRow(RapForDataTable(), u"RAPORFORDATA_SEQ"_s, u"SIRANO"_s, RapForDataSirano,
                                {{u"PRGNO"_s, RapForDataPrgno},
                                 {u"SIRKET"_s, RapForDataSirket},
                                 {u"SUBE"_s, RapForDataSube},
                                 {u"RAPNO"_s, RapForDataRapno},
                                 {u"KULNO"_s, RapForDataKulno},
                                 {u"TARIH"_s, Variant::Date(RapForDataTarih)},
                                 {u"ACIKLAMA"_s, RapForDataAciklama},
                                 {u"YTL1"_s, ToFlagText(RapForDataYtl1)},
                                 {u"YTL2"_s, ToFlagText(RapForDataYtl2)}});
    ReadOrWriteOnSorgu(RapForDataSirano, true, selection);
}

void TRaporTaslakBilgi::SaveRaporTaslak() {
    // Must be settled before the values are collected. Keeping it in the object means that the
    // next save uses the same number again.
    ModulRaporunaEklenecekProgNo = GetModulRaporuProgNo();
    RecordWriter::Values values = {{u"KULNO"_s, KullaniciNo},
                                   {u"RAPFORDATA_SIRANO"_s, RapForDataSirano},
                                   {u"YETKI_TIPI"_s, int(YetkilendirmeTipi)},
                                   {u"MODUL_NO"_s, ModulNo},
                                   {u"PROGRAM_NO"_s, ProgramNo},
                                   {u"TASLAK_TIPI"_s, int(RaporTaslakTipi)},
                                   {u"MODUL_RAPORUNA_EKLE"_s, ToFlagText(ModulRaporunaEkle)},
                                   {u"RAPORUNA_EKLENEN_MODULNO"_s, ModulRaporunaEklenecekModulNo},
                                   {u"RAPORUNA_EKLENEN_PROGNO"_s, ModulRaporunaEklenecekProgNo},
                                   {u"S_YEDEK1"_s, GrupAciklama},
                                   {u"I_YEDEK1"_s, WebNavigatorRaportId}};
    if (DinamikTarih) values.emplace_back(u"DINAMIKTARIH"_s, DinamikTarih->Serialize());
    if (VarsayilanTaslak) ClearOtherDefaults();
    Inckeyno = StoreRow(u"TBLRAPORTASLAK"_s, u"TBLRAPORTASLAK_SEQ"_s, u"INCKEYNO"_s, Inckeyno, values);
    if (!IsGeneralLine()) return;
    // Sets the branch by a separate statement, because posting gives every row the session's branch.
    ExecuteSql(Sql(u"UPDATE TBLRAPORTASLAK SET RAPVIEWTYPE = %1, SUBE_KODU = %2 WHERE INCKEYNO = %3",
                   int(RaporViewType), SubelerOrtak ? -1 : Session().GetValue().toInt(), Inckeyno));
    // A layout that was never loaded or set is skipped, so the stored one isn't overwritten.
    if (RaporViewType != rvtSheet && Layout) WriteBlob(LayoutField(RaporViewType), *Layout);
    SaveCustomColumns();
}

int TRaporTaslakBilgi::GetModulRaporuProgNo() const {
    if (!ModulRaporunaEkle) return -1;
    if (ModulRaporunaEklenecekProgNo >= FirstMenuProgram) return ModulRaporunaEklenecekProgNo;
    // A new number is one above the highest stored, but at least 7000: a maximum of 7012 gives
    // 7013, while -1, stored by templates that aren't added to a module, gives 7000.
    return std::max(FirstMenuProgram,
                    int(ReadNumber(u"SELECT MAX(RAPORUNA_EKLENEN_PROGNO) FROM TBLRAPORTASLAK"_s)) + 1);
}

// Removes the current user's default from all templates of the same kind and report, so that at
// most one remains once SaveVarsayilan has added its row. Defaults of other users stay. The join
// is needed because the report number is stored only in the shared table.
void TRaporTaslakBilgi::ClearOtherDefaults() const {
    const QString sameReport = RaporTaslakTipi == rttRaporModulu
                                   ? Sql(u"RT.MODUL_NO=%1 AND RT.PROGRAM_NO=%2", ModulNo, ProgramNo)
                                   : Sql(u"RFD.RAPNO=%1", RapForDataRapno);
    ExecuteSql(Sql(
        u"DELETE FROM RAPORTASLAKVARSAYILAN WHERE KULNO=%1 AND RAPORTASLAKBILGI_ID IN (SELECT RT.INCKEYNO "
        "FROM RAPORTASLAK RT INNER JOIN %2 RFD ON RFD.SIRANO = RT.RAPFORDATA_SIRANO WHERE RT.TASLAK_TIPI=%3 AND %4)",
        Session().Zelvar_User(), Raw(RapForDataTable()), int(RaporTaslakTipi), Raw(sameReport)));
}

void TRaporTaslakBilgi::SaveYetkililer() const {
    // The whole list is replaced, so users taken off it lose their row, and an empty list leaves
    // none.
    ExecuteSql(Sql(u"DELETE FROM RAPORTASLAKYETKILILER WHERE RAPORTASLAKBILGI_ID = %1", Inckeyno));
    RecordWriter rows(u"TBLRAPORTASLAKYETKILILER"_s, u"TBLRAPORTASLAKYETKILILER_SEQ"_s);
    for (const QString& number : YetkiliKullanicilar)
        rows.Insert({{u"RAPORTASLAKBILGI_ID"_s, Inckeyno}, {u"YETKILI"_s, number}});
}

void TRaporTaslakBilgi::SaveVarsayilan() const {
    // A default belongs to the user of the session, not to the template's owner, so each user can
    // choose a different one. Deleting first avoids a duplicate row and also covers switching the
    // default off.
    const int user = Session().Zelvar_User();
    ExecuteSql(Sql(u"DELETE FROM RAPORTASLAKVARSAYILAN WHERE RAPORTASLAKBILGI_ID = %1 AND KULNO=%2", Inckeyno, user));
    if (!VarsayilanTaslak) return;
    RecordWriter(u"TBLRAPORTASLAKVARSAYILAN"_s, u"TBLRAPORTASLAKVARSAYILAN_SEQ"_s)
        .Insert({{u"RAPORTASLAKBILGI_ID"_s, Inckeyno}, {u"KULNO"_s, user}, {u"VARSAYILAN"_s, ToFlagText(true)}});
}

// Reports a database error by false and LastError instead of raising it. The keys in the object
// stay set, and the shared row isn't part of this statement.
bool TRaporTaslakBilgi::DeleteFromDB() try {
    ExecuteSql(Sql(u"DELETE FROM RAPORTASLAK WHERE INCKEYNO=%1", Inckeyno));
    return true;
} catch (const Exception& error) {
    LastError = error.Message();
    return false;
}
