#pragma once

#include <vector>

#include "platform/libraries/outside_libraries.h"
#include "platform/runtime/object.h"

// A program that a user of the suite has put together: a screen or a look-up.
enum TZDINesneTipi { zntEkran = 0, zntRehber = 1 };
struct TZDIProgramlari {
    int ModulNo = 0;
    int ProgNo = 0;
    QString GrupAdi;
    TZDINesneTipi NesneTipi = zntEkran;
    QString NesneKod;
    QString Baslik;
    int I_YEDEK1 = 0;
};

// The dynamic programs of the session, and the kernel library that runs them.
class TZDIPrgObj : public TObject {
    Q_OBJECT

public:
    explicit TZDIPrgObj(int packageNo) : packageNo_(packageNo) {}
    ~TZDIPrgObj() override;

    int ZDIModulNo() const { return packageNo_; }
    void Add(const TZDIProgramlari& program) { programs_.push_back(program); }
    void Clear() { programs_.clear(); }
    int Count() const { return int(programs_.size()); }
    const TZDIProgramlari& Items(int index) const;  // raises EListError for a wrong index

    bool OrtakBaglanti = false;
    QString OrtakKulAdi;
    QString OrtakKulSifre;
    QString ZDISirketAdi;

    // OpenKernel loads the library for its first caller. CloseKernel releases it after the last one.
    std::shared_ptr<AutomationObject> OpenKernel();
    void CloseKernel(std::shared_ptr<AutomationObject>& kernel);
    // Returns the kernel's object for the company.
    Variant NewCurrentCompany(AutomationObject& kernel) const;

private:
    int packageNo_;
    std::vector<TZDIProgramlari> programs_;
    int openKernelCount_ = 0;
    LibraryHandle library_ = 0;
};

// An account code and the code that replaces it in operations of a certain type.
struct TIslemHesKodRec {
    QString IslemTipi;
    QString KaynakMuhKod;
    QString HedefMuhKod;
};
class TIslemHesKodlari : public TObject {
    Q_OBJECT

public:
    void Add(const TIslemHesKodRec& record) { records_.push_back(record); }
    void Clear() { records_.clear(); }
    int Count() const { return int(records_.size()); }
    const TIslemHesKodRec& Items(int index) const;  // raises EListError for a wrong index

private:
    std::vector<TIslemHesKodRec> records_;
};
