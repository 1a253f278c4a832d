#pragma once

#include "framework/foundation/sql_text.h"

struct TUcret {
    double Ucreti = 0;
    char UcretNevi = 0;
    bool NetAnlas = false;
    int DovTipi = 0;
    char Koru = 0;
};

// " AND …" that ties UCRETSKALA to the card, SICIL: by group (G) or by code 1 to 5. Other scales hold for everybody.
Raw OfScaleGroup(char Skala);

// By the years of service; all empty when no row of the scale fits.
TUcret GetWageScaleWage(int Yil, int Ay, const QString& Isyeri, const QString& SicilNo, char HangiYilSay, char Skala,
                        bool exactYears);
