#pragma once

#include <memory>
#include <vector>

#include "platform/runtime/object.h"

enum TKullanpTip { ktUser = 0, ktGroup = 1 };

// A user or a group of users, as lists show it.
class TKullanP : public TObject {
    Q_OBJECT
    Q_PROPERTY(bool SECIM MEMBER SECIM)
    Q_PROPERTY(int KULLANICI_NO MEMBER KULLANICI_NO)
    Q_PROPERTY(QString KULLANICI_ISIM MEMBER KULLANICI_ISIM)
    Q_PROPERTY(QString ISIM_SOYAD MEMBER ISIM_SOYAD)
    Q_PROPERTY(QString GRUPKODU MEMBER GRUPKODU)
    Q_PROPERTY(QString GRUP_ISIM MEMBER GRUP_ISIM)
    Q_PROPERTY(QString EMAIL MEMBER EMAIL)
    Q_PROPERTY(QString CEPTEL MEMBER CEPTEL)
    Q_PROPERTY(int SSOUSERID MEMBER SSOUSERID)

public:
    bool SECIM = false;      // ticked in the list
    int KULLANICI_NO = 0;    // in a list of all branches, the user's number at the single-sign-on service
    QString KULLANICI_ISIM;  // login name
    QString ISIM_SOYAD;
    QString GRUPKODU;
    QString GRUP_ISIM;
    QString EMAIL;
    QString CEPTEL;
    int SSOUSERID = 0;
    TKullanpTip Tip() const { return KULLANICI_NO < 1 ? ktGroup : ktUser; }
};

// A list of users or of groups. Users are those of the session's branch or of all branches.
class TKullanPEngine {
public:
    // With `prepareData` it reads all users at once, otherwise each user when he is first looked up. With `forLookUp`
    // it leaves out e-mail, group name and phone.
    TKullanPEngine(bool branchUsers, bool prepareData, bool forLookUp, bool useBranch);

    const std::vector<std::unique_ptr<TKullanP>>& List() const { return list_; }
    TKullanpTip Tip() const { return type_; }  // the type of the last Switch call
    void Switch(TKullanpTip type);
    void ClearList() { list_.clear(); }
    bool CheckControl() const;  // whether any is ticked
    void SelectAll(bool select);

    // These return null when there is no such user.
    TKullanP* FindUserByKulNo(TKullanpTip type, int userNo);
    TKullanP* FindUserByZelvarUserName(const QString& userName) const;
    TKullanP* FindUserByZelvarUserName(TKullanpTip type, const QString& userName);
    TKullanP* FindUserBySSOUserId(int ssoUserId) const;
    std::vector<TKullanP*> GetUsersByGrupId(const QString& groupNo) const;
    // Returns the name of a group by its number.
    QString GetGrupKodById(int groupNo) const;

private:
    void LoadUsers(TKullanpTip type, const QString& condition = {});
    QString GroupsSql(const QString& condition) const;
    QString UsersSql(const QString& condition) const;

    bool branchUsers_;
    bool prepared_;
    bool forLookUp_;
    bool useBranch_;
    TKullanpTip type_ = ktUser;
    std::vector<std::unique_ptr<TKullanP>> list_;
};
