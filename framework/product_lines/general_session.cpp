#include "framework/product_lines/general_session.h"

#include "framework/data/sql.h"
#include "framework/foundation/amounts.h"
#include "framework/foundation/bridge_command.h"
#include "framework/foundation/library_slots.h"
#include "framework/foundation/scramblers.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/foundation/text_routines.h"
#include "framework/grids/host_tools.h"
#include "framework/product_lines/ts_qv_global.h"
#include "platform/controls/application.h"
#include "platform/controls/form.h"
#include "platform/runtime/handles.h"
#include "platform/runtime/clock.h"

constinit thread_local TG_VClass* ThreadGVSession = nullptr;

namespace {

const ClassRegistration<TGVSGProvider> registration;

TG_VClass* GeneralSessionOf(const IDataGlobal& dataGlobal) {
    return dynamic_cast<TG_VClass*>(dataGlobal.GetBasisClass());
}

char YesNo(bool value) { return value ? 'E' : 'H'; }

}  // namespace

TG_VClass* GeneralSession() { return dynamic_cast<TG_VClass*>(ThreadSession); }

TG_VClass::~TG_VClass() {
    if (ThreadGVSession == this) ThreadGVSession = nullptr;
}

// --- Creating a session ---

std::shared_ptr<IQvBasisClass> TG_VClass::CreateQvGlobal() { return CreateTSQvGlobal(); }

void TG_VClass::SetQvBasisClass(std::shared_ptr<IQvBasisClass> interface) {
    TBasisClass::SetQvBasisClass(interface);
    FQvGV = std::dynamic_pointer_cast<IGV>(interface);
    if (!FQvGV) throw Exception(u"Interface not supported"_s);
    FEnt_F.emplace(FQvGV->Get_InvoiceIntegration());
    FEnt_S.emplace(FQvGV->Get_InventoryIntegration());
    FEnt_C.emplace(FQvGV->Get_CAIntegration());
    FEnt_Bc.emplace(FQvGV->Get_Company_CheckIntegration());
    FEnt_Bs.emplace(FQvGV->Get_Company_PNIntegration());
    FEnt_Mc.emplace(FQvGV->Get_Customer_CheckIntegration());
    FEnt_Ms.emplace(FQvGV->Get_Customer_PNIntegration());
}

void TG_VClass::DoAddTableNames() { ZelvarTableNames().Append({u"PROGRAM"_s, u"SIRKETLER30"_s}); }
void TG_VClass::DoAfterInit() { FSubelerListesi.Delimiter = u'{'; }
void TG_VClass::DoAfterHostCreate() { SetEnt_Kayit_Tar(Today()); }

// --- Parameters that are derived from stored values ---

int TG_VClass::Zelvar_Sube() const { return int(TblWhrFNValue().ToInt()); }
int TG_VClass::Sube_Kodu(int index) const { return int(Variant(FSubelerListesi[index]).ToInt()); }
QString TG_VClass::WhrIsletmeVal() const { return Sql(u" (ISLETME_KODU = %1 ) ", Isletme_Kodu()); }
QChar TG_VClass::MuhFisBas() const { return FirstCharOr(FQvGV->Get_PrintAccountingVoucher(), u'H'); }

double TG_VClass::KdvOranArr(int index) const {
    return RoundDecimal(FQvGV->Get_InvoiceIntegration()->Get_VATRatio(index), 2);
}

TCSKulTip TG_VClass::CSKulTip() const {
    const bool byDate = C_Yedek6().startsWith(u'E');
    const bool byBranch = !C_Yedek7().startsWith(u'E');
    return byDate ? (byBranch ? csTSVar : csTarihVar) : (byBranch ? csSubeVar : csTSYok);
}

QChar TG_VClass::EsnekAcikTipi() const {
    const int kind = FQvGV->Get_VariantConfDescType();
    return kind == 0 ? u'K' : kind == 1 ? u'A' : u'Y';
}

void TG_VClass::SetEsnekAcikTipi(QChar value) {
    FQvGV->Set_VariantConfDescType(value == u'K' ? 0 : value == u'A' ? 1 : 2);
}

// --- Functions that the framework requires of a product line ---

bool TG_VClass::CheckZDI(bool withPrograms) const {
    if (!TBasisClass::CheckZDI(false) || !ZDIVarMi() || !OnayliVer().IsAtLeast(3, 0, 10) || ZelvarPrgId() == 3)
        return false;
    return !withPrograms || (ZDIProgramObj() && ZDIProgramObj()->Count() > 0);
}

void TG_VClass::ChangeLookUpDefinition(TObject* LookUp) {
    const auto change =
        GetDllProc<void(DataGlobal, TObject*)>(CardLibrarySlot, Prog_Dir() + u"Sorvik.DLL"_s, "ChangeLookUpDefinition");
    if (change) CallLibrary(LoadedLibraryInSlot(CardLibrarySlot), [&] { change(GetGVDataGlobal(), LookUp); });
}

void TG_VClass::InternalOpenMasterCard(const QString& CardCode) { OpenMasterCardByText(CardCode); }

// --- Database ---

void TG_VClass::ZelSessionAyarla(bool Guncelle) {
    constexpr int outsideGroup = -999;
    QString procedure = u"ZSP_ZELSESSIL"_s;
    QString values;
    if (Guncelle) {
        procedure = Zelvar_UserGrp() == outsideGroup ? u"ZSP_TVZELSESGUNCELLE_EX"_s : u"ZSP_TVZELSESGUNCELLE"_s;
        values = Sql(u"%1,%2,%3,%4,%5,%6,%7,%8,%9,%10,%11,%12,%13", Zelvar_User(),
                     ScrambledUserName(Zelvar_User_Name()), Isletme_Kodu(), Zelvar_Sube(), YesNo(MerkezMi()),
                     Log_Tutulacak(), IleriGuvenlikSistemi(), Zelvar_UserGrp(), YesNo(WorkPlaceVarMi()),
                     int(CariKulTipi()), int(SubeliMuhasebe()), YesNo(EsnekYapVarMi()), GetZelDbSifre());
    }
    const auto command = TBridgeCommand::GetNewBridgeCommand();
    if (DataBaseType() == dtOracle)
        command->Set_CommandText(u"BEGIN "_s + procedure + (Guncelle ? u'(' + values + u')' : values) + u"; END;"_s);
    else
        command->Set_CommandText((u"EXEC "_s + procedure + u' ' + values).trimmed());
    command->Execute();
}

QString OperationAccountsSql(int businessUnit, int branch, bool isHeadOffice) {
    QString select = u"SELECT * FROM TBLHESKODESLES "_s;
    if (businessUnit == 0) return select;
    select += Sql(u"  WHERE ( ISLETME_KODU IN (-1,%1) ) ", businessUnit);
    return isHeadOffice ? select : select + Sql(u" AND  (SUBE_KODU IN (-1,%1) )", branch);
}

TIslemHesKodRec OperationAccountOf(const std::function<QString(QStringView)>& row) {
    return {row(u"ISLEMTIPI").left(8), row(u"KAYNAKHESKOD").left(35), row(u"HEDEFHESKOD").left(35)};
}

void TG_VClass::FillIslemHesKodlari() {
    TBasisClass::FillIslemHesKodlari();
    IslemHesapKodlari()->Clear();
    for (const TXQuery& row : Rows(OperationAccountsSql(Isletme_Kodu(), Zelvar_Sube(), MerkezMi())))
        IslemHesapKodlari()->Add(
            OperationAccountOf([&](QStringView column) { return row.FieldByName(column)->AsString(); }));
}

void TG_VClass::FillZDIPrograms() {
    constexpr int longest = 50;
    TBasisClass::FillZDIPrograms();
    TZDIPrgObj& programs = *ZDIProgramObj();
    programs.Clear();
    TXQuery query(nullptr);
    const auto text = [&](QStringView column) { return query.FieldByName(column)->AsString(); };
    const auto number = [&](QStringView column) { return int(query.FieldByName(column)->AsInteger()); };
    // Sorted so that the first row is the branch's own connection, or else its business unit's, or else the general
    // one.
    if (!query.RecSQL(Sql(u"SELECT * FROM ZDIBAGLANTI WHERE (ISLETME_KODU = %1 And SUBE_KODU = %2) Or (ISLETME_KODU = "
                          "%1 And SUBE_KODU = -1) Or (ISLETME_KODU = -1 And SUBE_KODU = -1) ORDER BY ISLETME_KODU "
                          "DESC, SUBE_KODU DESC",
                          Isletme_Kodu(), Zelvar_Sube())))
        return;
    programs.ZDISirketAdi = text(u"ZDISIRKETADI").left(longest);
    programs.OrtakBaglanti = number(u"ORTAKBAG") == 1;
    programs.OrtakKulAdi =
        (programs.OrtakBaglanti ? PlainUserName(text(u"ZDIKULADI")) : Zelvar_User_Name()).left(longest);
    if (!programs.OrtakBaglanti)
        query.RecSQL(Sql(u"SELECT SIFRE ZDIKULSIFRE FROM TBLKULLANP WHERE %1 AND KULLANICI_NO = %2", Raw(WhereXValue()),
                         Zelvar_User()));
    QString password = text(u"ZDIKULSIFRE");
    ConvertZDIPassword(password, false);
    programs.OrtakKulSifre = password.left(longest);

    query.RecSQL(Sql(u"SELECT * FROM %1 WHERE PAKETNO = %2 AND ZDISIRKET = %3 ORDER BY PROGNO",
                     Raw(GetCrossDBTableName(u"ZELVAR"_s, u"ZDINESNELERI"_s)), GetZDIPaketNo(), programs.ZDISirketAdi));
    for (; !query.Eof(); query.Next())
        programs.Add({.ModulNo = number(u"KULLANILACAKMODNO"),
                      .ProgNo = number(u"PROGNO"),
                      .GrupAdi = text(u"GRUPADI").left(longest),
                      .NesneTipi = SameName(text(u"NESNETIPI"), u"E") ? zntEkran : zntRehber,
                      .NesneKod = text(u"NESNEKOD").left(8),
                      .Baslik = text(u"BASLIK").left(longest),
                      .I_YEDEK1 = number(u"I_YEDEK1")});
}

void ConvertZDIPassword(QString& Text, bool Encode, int Extra, bool Force) {
    const QString mark = u"#ZDI#"_s;
    if (Text.trimmed().isEmpty()) return;
    if (Encode)
        Text = mark + ScrambleTextDir(Text, true, Extra);
    else if (Text.startsWith(mark))
        Text = UnscrambleText(Text.sliced(mark.size()), Extra);
    else if (Force)
        Text = UnscrambleText(Text, Extra);
}

// --- Passing the session to other threads ---

TGVStackGlobal::TGVStackGlobal(const IDataGlobal& dataGlobal)
    : TBasisStackGlobal(dataGlobal), FG_V(GeneralSessionOf(dataGlobal)) {}

void TGVStackGlobal::Activate() {
    TBasisStackGlobal::Activate();
    ThreadGVSession = FG_V;
}

void TGVStackGlobal::ActivateFrom(const IDataGlobal& dataGlobal) {
    TBasisStackGlobal::ActivateFrom(dataGlobal);
    ThreadGVSession = GeneralSessionOf(dataGlobal);
}

std::shared_ptr<IStackGlobal> TGVSGProvider::GetCurrentStackGlobal() const { return GetGVThreadStackGlobal(); }

std::shared_ptr<IStackGlobal> TGVSGProvider::GetStackGlobal(const IDataGlobal& dataGlobal) const {
    return std::make_shared<TGVStackGlobal>(dataGlobal);
}

quintptr ApplicationMainWindow() {
    TForm* main = Application().MainForm();
    return main ? quintptr(HandleOf(main)) : 0;
}

std::shared_ptr<IDataGlobal> GetGVDataGlobal() {
    return MakeDataGlobal(ThreadGVSession, ThreadRightsTree, ApplicationMainWindow(), ThreadBridgeGlobal);
}

std::shared_ptr<IStackGlobal> GetGVThreadStackGlobal() { return std::make_shared<TGVStackGlobal>(*GetGVDataGlobal()); }

#include "moc_general_session.cpp"
