#include "framework/product_lines/fixed_assets_session.h"

#include "framework/foundation/sql_text.h"
#include "framework/product_lines/general_session.h"
#include "framework/product_lines/muh_xquery.h"
#include "framework/product_lines/zel_open_x.h"

constinit thread_local TDG_VClass* ThreadDGVSession = nullptr;

namespace {

const ClassRegistration<TDGVSGProvider> registration;

TDG_VClass* FixedAssetsSessionOf(const IDataGlobal& dataGlobal) {
    return dynamic_cast<TDG_VClass*>(dataGlobal.GetBasisClass());
}

void ReadOperationAccounts(IZelRS& rows, int branch, TIslemHesKodlari& accounts) {
    const auto text = [&](QStringView column) { return rows.FieldByName(column).ToText(); };
    const bool isKnown = rows.Open(Sql(u"SELECT ISLETME_KODU, MERKEZMI FROM TBLSUBELER WHERE SUBE_KODU = %1", branch));
    rows.Open(OperationAccountsSql(isKnown ? text(u"ISLETME_KODU").toInt() : -1, branch,
                                   isKnown && text(u"MERKEZMI") == u"E"));
    for (; !rows.Eof(); rows.Next()) accounts.Add(OperationAccountOf(text));
}

}  // namespace

TDG_VClass::~TDG_VClass() {
    if (ThreadDGVSession == this) ThreadDGVSession = nullptr;
}

void TDG_VClass::SetSirket_Kodu(const QString& value) {
    if (value == FSirket_Kodu) return;
    FSirket_Kodu = value;
    SetTblWhrFNValue(value);
}

void TDG_VClass::FillIslemHesKodlari(TDataBaseType DBType, const QString& DBName, const QString& DBUserName,
                                     const QString& DBPassword, int ProfSube) {
    TBasisClass::FillIslemHesKodlari();
    TIslemHesKodlari& accounts = *IslemHesapKodlari();
    accounts.Clear();
    if (UsesZelOpenX())
        ReadOperationAccounts(*TDemZelOpObj(DBName, DBUserName, DBPassword, false).Query, ProfSube, accounts);
    else
        ReadOperationAccounts(*CreateRecordSet(Connect_Rec{DBType, DBName, DBUserName, DBPassword}), ProfSube,
                              accounts);
}

TDGVStackGlobal::TDGVStackGlobal(const IDataGlobal& dataGlobal)
    : TBasisStackGlobal(dataGlobal), FDG_V(FixedAssetsSessionOf(dataGlobal)) {}

void TDGVStackGlobal::Activate() {
    TBasisStackGlobal::Activate();
    ThreadDGVSession = FDG_V;
}

void TDGVStackGlobal::ActivateFrom(const IDataGlobal& dataGlobal) {
    TBasisStackGlobal::ActivateFrom(dataGlobal);
    ThreadDGVSession = FixedAssetsSessionOf(dataGlobal);
}

std::shared_ptr<IStackGlobal> TDGVSGProvider::GetCurrentStackGlobal() const {
    return GetStackGlobal(
        *MakeDataGlobal(ThreadDGVSession, ThreadRightsTree, ApplicationMainWindow(), ThreadBridgeGlobal));
}

std::shared_ptr<IStackGlobal> TDGVSGProvider::GetStackGlobal(const IDataGlobal& dataGlobal) const {
    return std::make_shared<TDGVStackGlobal>(dataGlobal);
}

#include "moc_fixed_assets_session.cpp"
