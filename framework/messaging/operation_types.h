#pragma once

#include "platform/runtime/text.h"

// Operations of the suite that somebody can be notified of.
enum TIcIslemTipi {
#define OPERATION_TYPE(name, code) name,
#include "framework/messaging/operation_types.inc"
#undef OPERATION_TYPE
};
// The code under which the recipients for an operation are stored.
QString IcIslemTipiKod(TIcIslemTipi type);

// The kinds of documents that are sent by mail.
// clang-format off
enum TDisIslemTipi {
    disitSatSiparis, disitMusSiparis, disitAlIrsaliye, disitSatIrsaliye, disitAlFatura, disitSatFatura,
    disitMektup, disitAcikHesap, disitCSAlVer, disitKarsCek, disitGenDekont, disitKasaTahTed,
    disitHepsi, disitExtre, disitCariHvl, disitVTemMek, disitSatAlTalep, disitSatisTalep,
    disitSatAlTeklif, disitSatisTeklif, disitDAT, disitAmbar, disitIhrPro, disitNone
};
// clang-format on
// The code of a document's mail design; empty for disitHepsi and disitNone.
QString DisIslemTipiKod(TDisIslemTipi type);
