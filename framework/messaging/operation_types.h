#pragma once

#include "platform/runtime/text.h"

// What happens in the suite that somebody may want to hear of.
enum TIcIslemTipi {
#define OPERATION_TYPE(name, code) name,
#include "framework/messaging/operation_types.inc"
#undef OPERATION_TYPE
};
// The key under which its recipients are kept.
QString IcIslemTipiKod(TIcIslemTipi type);

// The documents that go out by mail.
// clang-format off
enum TDisIslemTipi {
    disitSatSiparis, disitMusSiparis, disitAlIrsaliye, disitSatIrsaliye, disitAlFatura, disitSatFatura,
    disitMektup, disitAcikHesap, disitCSAlVer, disitKarsCek, disitGenDekont, disitKasaTahTed,
    disitHepsi, disitExtre, disitCariHvl, disitVTemMek, disitSatAlTalep, disitSatisTalep,
    disitSatAlTeklif, disitSatisTeklif, disitDAT, disitAmbar, disitIhrPro, disitNone
};
// clang-format on
// The key of its design; empty for all and for none.
QString DisIslemTipiKod(TDisIslemTipi type);
