#pragma once

#include <QString>

struct TUcret {
    double Ucreti = 0;
    char UcretNevi = 0;
    bool NetAnlas = false;
    int DovTipi = 0;
    char Koru = 0;
};

// By the years of service; all empty when no row of the scale fits.
TUcret GetWageScaleWage(int Yil, int Ay, const QString& Isyeri, const QString& SicilNo, char HangiYilSay, char Skala,
                        bool exactYears);
