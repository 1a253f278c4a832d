/*
 * Reads report templates from the database and keeps an engine's list in step with saves and
 * deletions. A condition, narrowed by ForUser where rights matter, goes into BuildTemplateSelect,
 * and ReadTemplates folds the joined rows into one object per template. The functions for a single
 * template turn a database error into null, while those that fill the list let it through.
 * Conditions are SQL text that uses the aliases of that SELECT, such as RT and RFD, so renaming an
 * alias means changing the conditions too.
 */
#include "framework/reports/templates/rapor_taslak_engine.h"

#include "framework/data/sql.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/catalogue.h"
#include "framework/foundation/error_text.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/thread_session.h"
#include "framework/foundation/users.h"
#include "framework/reports/templates/rap_for_data.h"

namespace {

using Result = TRaporTaslakBilgiKayitResult;

// The SELECT returns a row for each user or group that a template names, and one row for a template that names nobody.
QString BuildTemplateSelect(const QString& condition) {
    // ORDER BY keeps the rows of a template together, which ReadTemplates relies on. The join to
    // RAPORTASLAKVARSAYILAN is limited to the session's user, so other users' defaults neither
    // count nor multiply the rows. The two extra columns of npProf must match the branch at the
    // end of ReadRaporTaslak.
    return Sql(
        u"SELECT RT.KULNO RAPORTASLAK_KULNO,RT.INCKEYNO,RT.YETKI_TIPI,RTV.VARSAYILAN,RT.MODUL_NO,RT.PROGRAM_NO,"
        "RT.TASLAK_TIPI,RT.MODUL_RAPORUNA_EKLE,RT.RAPORUNA_EKLENEN_MODULNO,RT.RAPORUNA_EKLENEN_PROGNO,RFD.SIRANO,"
        "RFD.PRGNO,RFD.SIRKET,RFD.SUBE,RFD.RAPNO,RFD.KULNO,RFD.TARIH,RFD.ACIKLAMA,RFD.YTL1,RFD.YTL2,RFD.YTL3,RFD.YTL4,"
        "RTY.YETKILI,RT.S_YEDEK1,RT.I_YEDEK1,RT.DINAMIKTARIH%1 FROM RAPORTASLAK RT "
        "INNER JOIN %2 RFD ON RFD.SIRANO = RT.RAPFORDATA_SIRANO "
        "LEFT JOIN RAPORTASLAKYETKILILER RTY ON RTY.RAPORTASLAKBILGI_ID=RT.INCKEYNO "
        "LEFT JOIN RAPORTASLAKVARSAYILAN RTV ON RTV.RAPORTASLAKBILGI_ID=RT.INCKEYNO AND RTV.KULNO=%3 "
        "WHERE %4 ORDER BY RT.RAPFORDATA_SIRANO",
        Raw(Session().ZelvarPrg() == npProf ? u",RT.SUBE_KODU,RT.RAPVIEWTYPE"_s : QString()), Raw(RapForDataTable()),
        Session().Zelvar_User(), Raw(condition));
}

// Checks the user's rights in a subquery. If the joined rows were restricted to him, the template would lose its other
// users when it is saved.
QString ForUser(const QString& condition) {
    // The condition is extended with AND and gets no brackets, so it must not contain an OR at its
    // top level.
    const TBasisClass& session = Session();
    if (session.AdminMi()) return condition;
    // The numbers are values of TRaporTaslakYetkilendirmeTipi: 1 admits everyone, 2 compares
    // YETKILI with the user's group, 3 with the user. User 12 of group 5 therefore sees a template
    // of type 2 that names 5, but not another owner's template of type 3 that names 5.
    return Sql(
        u"%1 AND (RT.KULNO=%2 OR RT.YETKI_TIPI=1 OR EXISTS (SELECT * FROM RAPORTASLAKYETKILILER Y "
        "WHERE Y.RAPORTASLAKBILGI_ID=RT.INCKEYNO AND "
        "((RT.YETKI_TIPI=3 AND Y.YETKILI=%2) OR (RT.YETKI_TIPI=2 AND Y.YETKILI=%3))))",
        Raw(condition), session.Zelvar_User(), session.Zelvar_UserGrp());
}

// Reads what is the same in all rows of a template. YETKILI differs from row to row and is left to
// ReadTemplates.
RaporTaslak ReadRaporTaslak(const TXQuery& row) {
    const auto text = [&row](QStringView field) { return row.FieldByName(field)->AsString(); };
    const auto number = [&row](QStringView field) { return int(row.FieldByName(field)->AsInteger()); };
    // Flags are stored as text, where E stands for true.
    const auto flag = [&text](QStringView field) { return SameName(text(field), u"E"); };
    const auto taslak = std::make_shared<TRaporTaslakBilgi>(TRaporTaslakTipi(number(u"TASLAK_TIPI")));
    TRaporTaslakBilgi& t = *taslak;
    t.Inckeyno = number(u"INCKEYNO");
    // Both tables have a KULNO. The alias gives the template's owner; the plain KULNO read below
    // comes from the RFD row.
    t.KullaniciNo = number(u"RAPORTASLAK_KULNO");
    t.YetkilendirmeTipi = TRaporTaslakYetkilendirmeTipi(number(u"YETKI_TIPI"));
    t.VarsayilanTaslak = flag(u"VARSAYILAN");
    t.ModulNo = number(u"MODUL_NO");
    t.ProgramNo = number(u"PROGRAM_NO");
    t.ModulAd = GetModulCaption(t.ModulNo);
    t.ProgramAd = GetProgramCaption(t.ModulNo, t.ProgramNo);
    t.RapForDataSirano = number(u"SIRANO");
    t.RapForDataPrgno = number(u"PRGNO");
    t.RapForDataSirket = text(u"SIRKET");
    t.RapForDataSube = text(u"SUBE");
    t.RapForDataRapno = text(u"RAPNO");
    t.RapForDataKulno = number(u"KULNO");
    t.RapForDataTarih = row.FieldByName(u"TARIH")->AsDateTime();
    t.RapForDataAciklama = text(u"ACIKLAMA");
    t.RapForDataYtl1 = flag(u"YTL1");
    t.RapForDataYtl2 = flag(u"YTL2");
    t.RapForDataYtl3 = flag(u"YTL3");
    t.RapForDataYtl4 = flag(u"YTL4");
    t.ModulRaporunaEkle = flag(u"MODUL_RAPORUNA_EKLE");
    t.ModulRaporunaEklenecekModulNo = number(u"RAPORUNA_EKLENEN_MODULNO");
    t.ModulRaporunaEklenecekProgNo = number(u"RAPORUNA_EKLENEN_PROGNO");
    t.GrupAciklama = text(u"S_YEDEK1");
    t.WebNavigatorRaportId = number(u"I_YEDEK1");
    t.DinamikTarih = TRaporTaslakDinamikTarihList::Deserialize(text(u"DINAMIKTARIH"));
    // The SELECT has these columns only in npProf. A SUBE_KODU of -1 marks a template shared by
    // the branches.
    if (Session().ZelvarPrg() == npProf) {
        t.SubelerOrtak = number(u"SUBE_KODU") == -1;
        t.RaporViewType = TRaporViewType(number(u"RAPVIEWTYPE"));
        t.LoadLayout();
    }
    return taslak;
}

// Rows with SIRANO 40, 40, 41 and YETKILI 5, 9, 0 give two templates of a type with a list: 40
// with the entries 5 and 9, and 41 with none.
std::vector<RaporTaslak> ReadTemplates(const QString& condition) {
    std::vector<RaporTaslak> list;
    for (const TXQuery& row : Rows(BuildTemplateSelect(condition))) {
        // Comparing with the last template is enough, because the rows are ordered by
        // RAPFORDATA_SIRANO, which the join makes equal to SIRANO.
        if (list.empty() || list.back()->RapForDataSirano != row.FieldByName(u"SIRANO")->AsInteger())
            list.push_back(ReadRaporTaslak(row));
        const qint64 entitled = row.FieldByName(u"YETKILI")->AsInteger();  // 0 if the template names nobody
        if (list.back()->YetkilendirmeTipiListelimi() && entitled != 0)
            list.back()->YetkiliKullanicilar += QString::number(entitled);
    }
    return list;
}

RaporTaslak LoadRaporTaslak(const QString& condition) try {
    const std::vector<RaporTaslak> found = ReadTemplates(condition);
    return found.empty() ? nullptr : found.front();
} catch (const Exception&) {
    return nullptr;
}

// The owner's name isn't stored with the template, so it comes from the user catalogue, which is
// built only if there are templates. If the owner isn't found, the name stays empty.
std::vector<RaporTaslak> FillTemplateList(const QString& condition) {
    std::vector<RaporTaslak> list = ReadTemplates(ForUser(condition));
    if (list.empty()) return list;
    TKullanPEngine users(true, true, true, true);
    for (const RaporTaslak& taslak : list)
        if (const TKullanP* owner = users.FindUserByKulNo(ktUser, taslak->KullaniciNo))
            taslak->KullaniciAdi = owner->KULLANICI_ISIM;
    return list;
}

// Call this right after SaveToDB or DeleteFromDB has returned false, while LastError holds the
// reason.
Result RefusalOf(const TRaporTaslakBilgi& taslak) {
    constexpr int notStoredText = 607, ofModule = 43;
    return {Result::krtNotOK, GetTextById(notStoredText, ofModule) + u"\r\n"_s + SplitErrorText(taslak.LastError).plain,
            Result::rmrtUnsuccessfulDBOpr};
}

}  // namespace

// srtFromDatabase tells where the template was looked for, not that it was found. Callers have to
// test RaporTaslakBilgi for null.
TRaporTaslakSecimResult LoadRaporTaslakSecim(int sirano) {
    return {TRaporTaslakSecimResult::srtFromDatabase, TRaporTaslakEngine::FindByRapForDataSiraNo(sirano)};
}

RaporTaslak TRaporTaslakEngine::FindRaporTaslakBilgi(int sirano) {
    return LoadRaporTaslak(Sql(u"RT.RAPFORDATA_SIRANO=%1", sirano));
}

RaporTaslak TRaporTaslakEngine::FindTemplateForUser(int sirano) {
    return LoadRaporTaslak(ForUser(Sql(u"RT.RAPFORDATA_SIRANO=%1", sirano)));
}

void TRaporTaslakEngine::FillUserRaporTaslakBilgiListForModulRaporlari(const QString& reportId) {
    UserRaporTaslakBilgiList = FillTemplateList(Sql(u"RT.TASLAK_TIPI=0 AND RFD.RAPNO=%1", reportId));
}

void TRaporTaslakEngine::FillUserRaporTaslakBilgiListForRaporModulu() {
    UserRaporTaslakBilgiList = FillTemplateList(u"RT.TASLAK_TIPI=1"_s);
}

// No condition on TASLAK_TIPI here, so the list can mix both kinds of template. With onlyModule
// the program number is ignored.
void TRaporTaslakEngine::FillUserRaporTaslakBilgiListForJustModulNoProgNo(int module, int program, bool onlyModule) {
    UserRaporTaslakBilgiList = FillTemplateList(
        onlyModule ? Sql(u"RT.MODUL_NO=%1", module) : Sql(u"RT.MODUL_NO=%1 AND RT.PROGRAM_NO=%2", module, program));
}

Result TRaporTaslakEngine::RaporTaslakBilgiKaydet(const RaporTaslak& taslak) {
    if (!taslak->SaveToDB(ZelTransaction)) return RefusalOf(*taslak);
    std::vector<RaporTaslak>& list = UserRaporTaslakBilgiList;
    // Compares pointers, so saving an object that is already in the list doesn't add it again.
    if (std::ranges::count(list, taslak) == 0) list.push_back(taslak);
    // A user has one default per report, so the others in the list lose the flag here without
    // being read again.
    for (const RaporTaslak& other : list)
        if (taslak->VarsayilanTaslak && other != taslak && other->IsOfSameReport(*taslak))
            other->VarsayilanTaslak = false;
    return {};
}

// Takes the pointer by value because callers may pass an element of the list itself. A reference
// to it would not survive the erase below.
Result TRaporTaslakEngine::RaporTaslakBilgiSil(RaporTaslak taslak) {
    constexpr int notOwnText = 6470, ofModule = 14;
    QString refusal;
    if (!CheckUserRightEx(taslak->ModulNo, taslak->ProgramNo, DeleteOperation, EncodeDate(1900, 1, 1), false, refusal,
                          false, {}))
        return {Result::krtNotOK, refusal, Result::rmrtEksikYetki};
    // The right to delete in the program isn't enough: the user must also own the template or be
    // an administrator.
    if (!taslak->MayUserChange()) return {Result::krtNotOK, GetTextById(notOwnText, ofModule), Result::rmrtEksikYetki};
    if (!taslak->DeleteFromDB()) return RefusalOf(*taslak);
    std::erase(UserRaporTaslakBilgiList, taslak);
    return {};
}

Result TRaporTaslakEngine::TumRaporTaslakBilgileriniSil() {
    // Goes backwards so that an erase moves only elements already visited. If the middle one of
    // three is refused, i still runs 2, 1, 0 and that one remains. Refusals aren't reported, so
    // the list shows what is left.
    for (size_t i = UserRaporTaslakBilgiList.size(); i-- > 0;) RaporTaslakBilgiSil(UserRaporTaslakBilgiList[i]);
    return {};
}
