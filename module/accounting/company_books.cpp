/*
 * Reads from a company's accounting database and writes the new voucher to it. The constructor
 * tests the login, loads the cash box and the current accounts, then creates a poster and begins
 * the transaction if the session posts. After that, RemoveOldTransfer comes first, then the
 * current account lines and at last Post, which commits them all. Whether MirZelOpObj is set
 * decides which of the two posters is used.
 */
#include "module/accounting/company_books.h"

#include "framework/foundation/messages.h"
#include "framework/foundation/secrets.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/foundation/sql_text.h"
#include "framework/vouchers/account_helpers.h"
#include "framework/vouchers/procedure_arguments.h"
#include "module/common/account_codes.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_session.h"

// The condition 1 = 2 returns no rows, so the query costs little but still fails if the login or
// the chart of accounts is unusable. The user then sees a warning before any other work has begun.
PConnect_Rec CompanyBooks::LoginOf(const TDataSet& Sirket) {
    const std::optional<TLookupLogin> login = AccountingLogin(Sirket);
    if (!login) return {};
    const Connect_Rec books{login->type, login->database, login->user, login->password};
    try {
        TMuhXQuery(books).Find(u"SELECT * FROM TBLMUPLAN WHERE 1 = 2"_s);
    } catch (const Exception& error) {
        RaiseWarning(books.Db_Name + u" veritabanına bağlanılamadı.\r\n"_s + WithoutSecrets(error.Message()));
    }
    return books;
}

// The initializers rely on the order of the members: login_ comes first, since connection_ is
// built from it. Connect also runs if the session doesn't post, because accounts, current accounts
// and the cash box can be looked up even then.
CompanyBooks::CompanyBooks(const TDataSet& Sirket, const QStringList& keys, TDateTime date)
    : login_(LoginOf(Sirket)),
      posts_(PayrollSession().Mh_Hes_Ent == u'E'),
      branch_(Count(Sirket, u"SUBE_KODU")),
      keys_(keys),
      date_(date),
      connection_(login_) {
    if (login_) Connect(Sirket);
    if (!CanPost()) return;
    PreparePoster();
    transaction_.emplace(connection_.DataBase());
}

CompanyBooks::~CompanyBooks() = default;

void CompanyBooks::Connect(const TDataSet& Sirket) {
    connection_.OpenForTestConnection();
    SetCallLogin(cahar_, login_);
    if (UsesZelOpenX()) MirZelOpObj.emplace(Sirket, true);

    const std::unique_ptr<IZelRS> own = CreateRecordSet(login_);
    // Takes the lowest code that isn't blank. If Open returns false, the "00" from the declaration
    // stays.
    if (own->Open(u"SELECT KSMAS_KOD FROM TBLKASAMAS WHERE KSMAS_KOD > ' ' ORDER BY KSMAS_KOD"_s))
        cashBox_ = own->FieldByName(u"KSMAS_KOD").ToText();
    // Without MirZelOpObj, this is the record set that has just read the cash box. Its value must
    // be taken before the next Open replaces the result.
    IZelRS& rows = MirZelOpObj ? *MirZelOpObj->Casabit_q : *own;
    rows.Open(MirZelOpObj ? u"SELECT CARI_KOD,M_KOD FROM CASABIT"_s : u"SELECT CARI_KOD,M_KOD FROM TBLCASABIT"_s);
    for (; !rows.Eof(); rows.Next()) {
        const QString code = rows.FieldByName(u"CARI_KOD").ToText();
        currentAccounts_[DatabaseKey(code)] = {code, rows.FieldByName(u"M_KOD").ToText().trimmed()};
    }
    rows.Close();
}

// Creates exactly one of the two posters. The other methods test AccountIntegration and take
// fARProvider for granted if it is null.
void CompanyBooks::PreparePoster() {
    if (MirZelOpObj)
        AccountIntegration = MirZelOpObj->Kernel().NewAccountIntegration(MirZelOpObj->Sirket());
    else
        fARProvider =
            TARProviderFactory::createARProvider({.AccData = {.yuvheskod = FindRoundingAccount(login_, branch_)},
                                                  .InTransaction = true,
                                                  .WithLog = true,
                                                  .FromTable = !IsSqlServer(),
                                                  .ConnectInfo = login_});
}

// Queries a code at most once and keeps the answer in chart_. Without a login, the account stays
// empty and converts any amount to 0. The rate is also 0 for accounts that don't track a currency.
// With a currency and a rate of 40, an amount of 1000 becomes 25.
const ChartAccount& CompanyBooks::Account(const QString& code) {
    const auto [place, isNew] = chart_.try_emplace(DatabaseKey(code));
    if (!isNew || !login_) return place->second;
    TMuhXQuery row(login_);
    const QString day = MirZelOpObj ? MirZelOpObj->ZelDateToDBStr(date_) : DateToDBStr(date_);
    row.RecSQL(
        Sql(u"SELECT HESAP_KODU, HS_ADI, HS_BLKZ, DOVIZ_TIPI, CASE WHEN DOVIZ_TAKIBI = 'E' THEN %1KURBUL "
            "(DOVIZ_TIPI, %2, DOVIZ_CEVRIM, 3) ELSE 0 END KUR FROM TBLMUPLAN, TBLPARAM WHERE HESAP_KODU = %3 AND "
            "TBLPARAM.SUBE_KODU = 0",
            Raw(GetDboPrefix()), day, code));
    return place->second = {row.TextOf(u"HS_ADI"), row.NumberOf(u"DOVIZ_TIPI"), row.AmountOf(u"KUR")};
}

const CurrentAccount* CompanyBooks::FindCurrentAccount(const QString& code) const {
    const auto found = currentAccounts_.find(DatabaseKey(code));
    return found == currentAccounts_.end() ? nullptr : &found->second;
}

// Must run before Post: keys_ also contains the key of the new voucher, whose lines would be
// deleted too. The result is gathered over all keys, so one earlier voucher among several is
// enough.
bool CompanyBooks::RemoveOldTransfer() {
    if (!CanPost()) return false;
    bool wasThere = false;
    for (const QString& key : keys_) {
        CallCahar(key, {}, u'D');
        AccountIntegration ? AccountIntegration->ProcessOldRecord(key) : fARProvider->ProcessOldRecord(key);
        wasThere |= AccountIntegration ? AccountIntegration->OldRecFound() : fARProvider->OldRecFound();
    }
    return wasThere;
}

void CompanyBooks::PostCurrentAccountLine(const CurrentAccountCredit& credit) {
    if (CanPost() && credit.amount != 0) CallCahar(keys_.last(), credit, u'I');
}

// The arguments are matched by position, so their order must stay that of the procedure. A
// deletion passes an empty credit and date 0, which leaves the branch, the key and the operation D
// to say what goes.
void CompanyBooks::CallCahar(const QString& key, const CurrentAccountCredit& c, QChar operation) {
    const bool inserts = operation == u'I';
    const Argument day = Argument::Date(inserts ? date_ : 0);
    // On Oracle, the procedure also expects an approval.
    const bool isApproved = inserts && !IsSqlServer();
    // clang-format off
    RunProcedure(cahar_, u"ZSP_CAHAR_DBOP "_s, {
        c.code, day, day, u"", c.description.left(100), inserts ? u"A" : u"", /* debit */ 0, c.amount, c.currency,
        c.currencyAmount, u"", u"", inserts ? u"K" : u"", QString::number(branch_), 0, 0, 0, u"", key, u"", 0,
        operation, c.project, isApproved ? u"A" : u"", isApproved ? Argument(0) : Argument(u"")});
    // clang-format on
}

// Requires CanPost(), since the poster and the transaction exist only then. The lines are first
// collected in the poster and written together by ProcessNewRecord. An exception on the way skips
// the commit.
void CompanyBooks::Post(std::vector<Enteg_rec> lines) {
    TMuhXQuery parameters(login_);
    parameters.Find(u"Select Ref From MuhaPrm"_s);
    const bool keepsReferences = parameters.TextOf(u"REF") == u"E";
    for (Enteg_rec& line : lines) {
        if (!keepsReferences) line.MuhRefKod.clear();
        if (AccountIntegration)
            MirZelOpObj->AddAccountRecordToList(*AccountIntegration, line);
        else
            fARProvider->AddToAccList(line);
    }
    const QString branch = QString::number(branch_);
    AccountIntegration ? AccountIntegration->ProcessNewRecord(branch) : fARProvider->ProcessNewRecord(branch);
    transaction_->Commit();
}
