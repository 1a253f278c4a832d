/*
 * Connects to the accounting suite's automation server and shares the connection among clients. A
 * client first gets the kernel from the server's library, then the company for its login, then a
 * record set. The file-level caches hold weak pointers, so the clients own the kernel and the
 * companies, and a later client opens them anew once the last owner is gone. AddRecord copies
 * voucher lines into the server's record.
 */
#include "framework/product_lines/zel_open_x.h"

#include <map>

#include "framework/foundation/folders.h"
#include "framework/foundation/library_slots.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/secrets.h"
#include "framework/foundation/settings.h"
#include "framework/foundation/sql_dialect.h"
#include "platform/services/settings_registry.h"

namespace {

std::weak_ptr<IKernel> sharedKernel;
// Open companies by database and user. There can be several, since a head office posts for companies with separate
// books.
std::map<std::pair<QString, QString>, std::weak_ptr<ISirket>> sharedCompanies;

// The library handle is static, so it is loaded once and outlives the kernels made from it. A
// kernel that is still in use is returned before the library is looked at. The code after the null
// check relies on RaiseWarning not returning.
std::shared_ptr<IKernel> OpenKernel() {
    if (auto kernel = sharedKernel.lock()) return kernel;
    static const LibraryHandle library = LoadDll(ZelOpenXLibrary.toString());
    const auto create = FindExport<CoKernel>(library, "CoKernel");
    if (!create)
        RaiseWarning(
            u"Muhasebe işlemi yapılamadı: muhasebe bağlantısı kurulu değil. Sistem yöneticinize başvurunuz."_s);
    auto kernel = create();
    sharedKernel = kernel;
    return kernel;
}

// The login is taken by value because the database login of this machine is added to it here. A
// company that is already open is returned without reading the registry.
std::shared_ptr<ISirket> OpenCompany(IKernel& kernel, CompanyLogin login) {
    std::weak_ptr<ISirket>& shared = sharedCompanies[{login.database, login.user}];
    if (auto company = shared.lock()) return company;
    // If the key can't be opened, the database user and password stay empty and the server gets
    // them like that.
    if (const auto key = RegistryKey::Open(RegistryRoot::Machine, SuiteRegistryKey.toString() + u"\\Ticari"_s)) {
        login.databaseUser = key->ReadText(u"VeriTabaniKullanicisi");
        login.databasePassword = key->ReadText(u"VeriTabaniSifresi");
    }
    // Both passwords are registered before the call that uses them, so that a trace written during
    // that call is covered too.
    HideInTraces(login.databasePassword);
    HideInTraces(login.password);
    auto company = kernel.OpenCompany(login);
    // Stored only after the company has opened. If OpenCompany raises an exception, the entry
    // stays empty and the next client tries again.
    shared = company;
    return company;
}

}  // namespace

bool UsesZelOpenX() { return ReadPrgParamFlag(u"ENTEGRASYON"_s, u"ZELOPENX"_s); }

// The members depend on each other in declaration order: company_ needs kernel_, and Query needs
// both. Moving them in the class would change the order in which they are initialized.
ZelOpenXClient::ZelOpenXClient(const QString& database, const QString& user, const QString& password)
    : kernel_(OpenKernel()),
      company_(OpenCompany(*kernel_,
                           {.kind = IsSqlServer() ? 0 : 1, .database = database, .user = user, .password = password})),
      Query(kernel_->NewRecordSet(*company_)) {}

// Until this has run, Cari, Casabit_q and MuPlan_q are null.
void ZelOpenXClient::OpenAccountQueries() {
    Cari = kernel_->NewCari(*company_);
    Casabit_q = kernel_->NewRecordSet(*company_);
    MuPlan_q = kernel_->NewRecordSet(*company_);
}

QString ZelOpenXClient::rehberAc(const TLookup& lookup, int RetType, const QString& MasterFields) const {
    return company_->RehberAc(lookup, RetType, MasterFields);
}

// The result is true whenever the call returns, since a failure arrives as an exception.
bool ZelOpenXClient::EntegrasyonEskiKayitlar(const QString& EntRefkey, const QString& EvetHayir) const {
    company_->EntegrasyonEskiKayitlar(EntRefkey, EvetHayir);
    return true;
}

// The assignment replaces the whole record, so fields that are not named here fall back to their
// defaults instead of keeping old values. The branch comes from the parameter and not from the
// line: 0 becomes the text "0". This only fills the record; the caller still has to call
// ProcessNewRecord.
void ZelOpenXClient::AddRecord(IAccountIntegration& integration, const Enteg_rec& line, int branch) {
    integration.NewAccountRecord() = {.MGecDK = line.MGecDK,
                                      .Ks_Kod = line.Ks_Kod,
                                      .Tarih = line.Tarih,
                                      .Kod = line.Kod,
                                      .Aciklama = line.Aciklama,
                                      .Miktar = line.Miktar,
                                      .Tutar = line.Tutar,
                                      .Kull_Id = line.Kull_Id,
                                      .EvrakTarihi = line.EvrakTarihi,
                                      .MuhRefKod = line.MuhRefKod,
                                      .RefKod = line.RefKod,
                                      .EntegrefKey = line.EntegrefKey,
                                      .KayitTipi = line.KayitTipi,
                                      .Doviz_Tipi = line.Doviz_Tipi,
                                      .DovTut = line.DovTut,
                                      .Update_kodu = line.Update_kodu,
                                      .modulchoice = line.modulchoice,
                                      .yontem = line.yontem,
                                      .yedek = line.yedek,
                                      .proje_kodu = line.proje_kodu,
                                      .yedek1 = line.yedek1,
                                      .VadeGunu = line.VadeGunu,
                                      .Yedek5 = line.Yedek5,
                                      .Yedek9 = line.Yedek9,
                                      .Sube_Kodu = QString::number(branch)};
}

TDemZelOpObj::TDemZelOpObj(const QString& DBName, const QString& DBUserName, const QString& DBPassword, bool MoreQuery)
    : ZelOpenXClient(DBName, DBUserName, DBPassword) {
    if (MoreQuery) OpenAccountQueries();
}
