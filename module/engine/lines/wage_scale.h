#pragma once

#include "framework/foundation/sql_text.h"

struct TUcret {
    double Ucreti = 0;
    char UcretNevi = 0;
    bool NetAnlas = false;
    int DovTipi = 0;
    char Koru = 0;
};

// Returns " AND …" to join the wage scale UCRETSKALA to the card SICIL: by group (G) or by one of the codes 1 to 5. Any
// other scale is the same for everybody, so the text is empty.
Raw OfScaleGroup(char Skala);

// Returns the wage that the scale gives for the employee's years of service; all fields are empty when no row of the
// scale fits.
TUcret GetWageScaleWage(int Yil, int Ay, const QString& Isyeri, const QString& SicilNo, char HangiYilSay, char Skala,
                        bool exactYears);
