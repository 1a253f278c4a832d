#pragma once

#include "framework/foundation/users.h"

enum TBelgeKilitDurumu { bkdKilitliDegil, bkdSadeceBanaAcik, bkdSeciliKullanicilaraAcik, bkdTumKullanicilardaKilitli };
enum TBelgeKilitlenecekIslem { bkiTumu, bkiGuncelleme, bkiSilme };

// A user who has a right to the program. SECIM says whether he may work on the locked record.
class TYetkiliKullanici : public TKullanP {
    Q_OBJECT
    Q_PROPERTY(QString YetkiVerenKullanici MEMBER YetkiVerenKullanici)
    Q_PROPERTY(TDateTime YetkiTarihi MEMBER YetkiTarihi)

public:
    QString YetkiVerenKullanici;
    TDateTime YetkiTarihi = 0;
    bool SecimOrg = false;
    bool Edited() const { return SECIM != SecimOrg; }
};

// Reads, changes and saves the lock of one record.
class TBelgeKilitlemeAyarlarEngine {
public:
    TBelgeKilitlemeAyarlarEngine(const QString& pKeyData, int prmZelMdlNo, int prmZelPrgNo, bool pPrepareEngine = true);
    void PrepareEngine(const QString& pKeyData);

    TBelgeKilitDurumu KilitDurumu = bkdKilitliDegil;
    TBelgeKilitlenecekIslem KilitlenecekIslem = bkiTumu;
    std::vector<std::unique_ptr<TYetkiliKullanici>> KullaniciListesi;
    Event<bool /*Locked*/> OnLockUnlockData;

    bool Edited() const;
    // Saves all changes or none. Raises a warning if another user has locked the record, unless the current user is an
    // administrator.
    void LockOrUnLockData();

    bool KontrolKullaniciExists(const QString& pKullaniciIsmi) const;
    void PrepareKullaniciSecimList(const QStringList& pKullaniciSecimList);
    bool KontrolBelge(const QString& pRestriction) const;  // whether the record fulfils this SQL condition

private:
    void LoadUsers();
    void LoadLock();
    int FindOwnLock() const;
    int WriteLock(int lock) const;
    void WriteUsers(int lock);

    QString keyData_;
    int module_;
    int program_;
    TBelgeKilitDurumu loadedState_ = bkdKilitliDegil;
    TBelgeKilitlenecekIslem loadedOperation_ = bkiTumu;
};
