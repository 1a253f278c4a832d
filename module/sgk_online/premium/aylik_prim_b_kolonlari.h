#pragma once

#include "platform/runtime/text.h"

// The names of the fields that the printed designs of the premium document have for one line.
class TAylikPrimBKolonlari {
public:
    int SatirIndex = 0;  // number of the line on its page, from 1

    QString SicilNo() const { return Name(u"SigNo", u"SicNo"); }
    QString TCKimlikNo() const { return Name(u"TCKimNo", u"TCNo"); }
    QString Adi() const { return Name(u"ADI", u"AD"); }
    QString Soyadi() const { return Name(u"SoyADI", u"SoyADi"); }
    QString IlkSoyadi() const { return Name(u"ILKSOYADI", u"ILKSOY"); }
    QString GunSayisi() const { return Name(u"GUNSAY", u"GUN"); }
    QString PrimEsasKazanc() const { return Name(u"PrimEKaz", u"PrKaz"); }
    QString PrimEsasKazanc_Ucret() const { return Name(u"PrimEKaz_Ucret", u"PrKaz_Ucret"); }
    QString PrimEsasKazanc_Ikramiye() const { return Name(u"PrimEKaz_Ikramiye", u"PrKaz_Ikramiye"); }
    QString UcretliIzinGunu() const { return Name(u"UcrIzGun", u"UIGun"); }
    QString UcretliIzinUcreti() const { return Name(u"UcrIzUcr", u"Iucr"); }
    QString GirisTarihiGunu() const { return Name(u"GirTarGun", u"GGun"); }
    QString GirisTarihiAyi() const { return Name(u"GirTarAY", u"GAy"); }
    QString CikisTarihiGunu() const { return Name(u"CIKTarGun", u"CGun"); }
    QString CikisTarihiAyi() const { return Name(u"CIKTarAY", u"CAy"); }
    QString EksikGunNedeni() const { return Name(u"EksikGunNeden", u"EkNed"); }
    QString EksikGunSayisi() const { return Name(u"EksikGunSay", u"EkGunSay"); }
    QString CikisNedeni() const { return Name(u"CikNeden", u"CikNed"); }

    TAylikPrimBKolonlari(bool isOnFirstPage, int line) : SatirIndex(line), isOnFirstPage_(isOnFirstPage) {}

private:
    QString Name(QStringView first, QStringView other) const {
        const QString line = QString::number(SatirIndex);
        return isOnFirstPage_ ? first.toString() + u'[' + line + u']' : other.toString() + line;
    }

    bool isOnFirstPage_;
};

struct TAylikPrimBIlkSayfaKolonlari : TAylikPrimBKolonlari {
    explicit TAylikPrimBIlkSayfaKolonlari(int line = 0) : TAylikPrimBKolonlari(true, line) {}
};

struct TAylikPrimBEkSayfaKolonlari : TAylikPrimBKolonlari {
    explicit TAylikPrimBEkSayfaKolonlari(int line = 0) : TAylikPrimBKolonlari(false, line) {}
};
