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
    int KULLANICI_NO = 0;    // from the users of all branches: the number at the single-sign-on service
    QString KULLANICI_ISIM;  // with which he logs in
    QString ISIM_SOYAD;
    QString GRUPKODU;
    QString GRUP_ISIM;
    QString EMAIL;
    QString CEPTEL;
    int SSOUSERID = 0;
    TKullanpTip Tip() const { return KULLANICI_NO < 1 ? ktGroup : ktUser; }
};

// The users of the branch or of all branches, or the groups.
class TKullanPEngine {
public:
    // Prepared it holds every user from the start; otherwise it reads those that are asked for. For a look-up it
    // leaves out e-mail, group name and phone.
    TKullanPEngine(bool branchUsers, bool prepareData, bool forLookUp, bool useBranch);

    const std::vector<std::unique_ptr<TKullanP>>& List() const { return list_; }
    TKullanpTip Tip() const { return type_; }  // of the last Switch
    void Switch(TKullanpTip type);
    void ClearList() { list_.clear(); }
    bool CheckControl() const;  // whether any is ticked
    void SelectAll(bool select);

    // None when there is no such user.
    TKullanP* FindUserByKulNo(TKullanpTip type, int userNo);
    TKullanP* FindUserByZelvarUserName(const QString& userName) const;
    TKullanP* FindUserByZelvarUserName(TKullanpTip type, const QString& userName);
    TKullanP* FindUserBySSOUserId(int ssoUserId) const;
    std::vector<TKullanP*> GetUsersByGrupId(const QString& groupNo) const;
    // The name of a group by its number.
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
