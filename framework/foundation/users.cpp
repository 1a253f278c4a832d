#include "framework/foundation/users.h"

#include <algorithm>

#include "framework/foundation/basis_class.h"
#include "framework/foundation/scramblers.h"
#include "framework/foundation/session_data.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/foundation/thread_session.h"
#include "platform/data/dataset.h"

namespace {

template <class Condition>
TKullanP* Find(const std::vector<std::unique_ptr<TKullanP>>& list, Condition condition) {
    const auto found = std::ranges::find_if(list, [&](const auto& user) { return condition(*user); });
    return found == list.end() ? nullptr : found->get();
}

}  // namespace

TKullanPEngine::TKullanPEngine(bool branchUsers, bool prepareData, bool forLookUp, bool useBranch)
    : branchUsers_(branchUsers), prepared_(prepareData), forLookUp_(forLookUp), useBranch_(useBranch) {
    if (prepareData) Switch(ktUser);
}

void TKullanPEngine::Switch(TKullanpTip type) {
    ClearList();
    type_ = type;
    LoadUsers(type);
}

bool TKullanPEngine::CheckControl() const {
    return Find(list_, [](const TKullanP& user) { return user.SECIM; }) != nullptr;
}

void TKullanPEngine::SelectAll(bool select) {
    for (const auto& user : list_) user->SECIM = select;
}

// Groups are read from a table that stores names scrambled. Users are read from views that show their names.
QString TKullanPEngine::GroupsSql(const QString& condition) const {
    return u"SELECT KULLANICI_NO,KULLANICI_ISIM,ISIM_SOYAD,GRUPKODU GRUP_KODU,SSOUSERID,null EMAIL,null GRUP_ISIM ,"
           "null CEPTEL FROM KULLANP  WHERE "_s +
           (condition.isEmpty() ? QString() : condition + u"  AND "_s) + Session().WhereXValue() +
           u" AND KULLANICI_NO<-1 ORDER BY KULLANICI_ISIM ASC "_s;
}

QString TKullanPEngine::UsersSql(const QString& condition) const {
    QString select = u"SELECT "_s + (branchUsers_ ? u"KULLANICI_NO"_s : u"SSOUSERID  KULLANICI_NO"_s) +
                     u",KULLANICI_ISIM,ISIM_SOYAD,"_s + (branchUsers_ ? u"GRUP_KODU"_s : u"0  GRUP_KODU"_s) +
                     u",SSOUSERID,"_s +
                     (forLookUp_ ? u"null EMAIL,null GRUP_ISIM,null CEPTEL"_s : u"EMAIL,GRUP_ISIM,CEPTEL"_s) +
                     u" FROM "_s + (branchUsers_ ? u"REHKULLANP"_s : u"REHKULLANPALL"_s) + u"  WHERE 1=1"_s;
    if (!condition.isEmpty()) select += u" AND "_s + condition;
    if (branchUsers_ || useBranch_) select += u" AND "_s + Session().WhereXValue();
    if (!branchUsers_)
        select += u" group by KULLANICI_ISIM,ISIM_SOYAD,SSOUSERID"_s +
                  (forLookUp_ ? QString() : u",EMAIL,GRUP_ISIM,CEPTEL"_s);
    return select + u" ORDER BY KULLANICI_ISIM ASC "_s;
}

void TKullanPEngine::LoadUsers(TKullanpTip type, const QString& condition) {
    if (type != type_) ClearList();
    const size_t first = list_.size();
    const auto row = SelectRows(type == ktGroup ? GroupsSql(condition) : UsersSql(condition));
    for (; !row->Eof(); row->Next()) {
        const auto text = [&row](QStringView column) { return row->FieldByName(column)->AsString(); };
        auto user = std::make_unique<TKullanP>();
        user->KULLANICI_NO = int(row->FieldByName(u"KULLANICI_NO")->AsInteger());
        user->KULLANICI_ISIM = type == ktGroup ? PlainUserName(text(u"KULLANICI_ISIM")) : text(u"KULLANICI_ISIM");
        user->ISIM_SOYAD = text(u"ISIM_SOYAD");
        user->GRUPKODU = text(u"GRUP_KODU");
        user->GRUP_ISIM = text(u"GRUP_ISIM");
        user->EMAIL = text(u"EMAIL");
        user->SSOUSERID = int(row->FieldByName(u"SSOUSERID")->AsInteger());
        user->CEPTEL = text(u"CEPTEL");
        list_.push_back(std::move(user));
    }
    if (type == ktGroup)
        std::sort(list_.begin() + std::ptrdiff_t(first), list_.end(), [](const auto& a, const auto& b) {
            return CompareAsDatabase(a->KULLANICI_ISIM, b->KULLANICI_ISIM) < 0;
        });
}

TKullanP* TKullanPEngine::FindUserByKulNo(TKullanpTip type, int userNo) {
    const auto find = [&] { return Find(list_, [&](const TKullanP& user) { return user.KULLANICI_NO == userNo; }); };
    TKullanP* user = find();
    if (user || prepared_) return user;
    LoadUsers(type, u" KULLANICI_NO="_s + QString::number(userNo));
    return find();
}

TKullanP* TKullanPEngine::FindUserByZelvarUserName(const QString& userName) const {
    return Find(list_, [&](const TKullanP& user) { return CompareAsDatabase(user.KULLANICI_ISIM, userName) == 0; });
}

TKullanP* TKullanPEngine::FindUserByZelvarUserName(TKullanpTip type, const QString& userName) {
    TKullanP* user = FindUserByZelvarUserName(userName);
    if (user || prepared_) return user;
    LoadUsers(type, u" KULLANICI_ISIM="_s + QuotedSQLStr(type == ktGroup ? ScrambledUserName(userName) : userName));
    return FindUserByZelvarUserName(userName);
}

TKullanP* TKullanPEngine::FindUserBySSOUserId(int ssoUserId) const {
    return Find(list_, [&](const TKullanP& user) { return user.SSOUSERID == ssoUserId; });
}

std::vector<TKullanP*> TKullanPEngine::GetUsersByGrupId(const QString& groupNo) const {
    std::vector<TKullanP*> users;
    for (const auto& user : list_)
        if (SameName(user->GRUPKODU, groupNo)) users.push_back(user.get());
    return users;
}

QString TKullanPEngine::GetGrupKodById(int groupNo) const {
    const auto row = SelectRows(u"select KULLANICI_ISIM from KULLANP where KULLANICI_NO="_s +
                                QuotedSQLStr(QString::number(groupNo)));
    return row->IsEmpty() ? QString() : PlainUserName(row->FieldByName(u"KULLANICI_ISIM")->AsString());
}

#include "moc_users.cpp"
