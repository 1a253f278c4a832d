/*
 * Defines the banks and packet functions, with the tables and rules that depend on them. The
 * enumerators serve as indexes into the arrays, so their order and that of the array entries must
 * change together.
 */
#pragma once

#include <array>

#include "platform/runtime/text.h"

enum TSupportedBank : quint8 {
    sbTEB,
    sbDisBank,
    sbAkBank,
    sbHSBC,
    sbTekstilBank,
    sbDenizBank,
    sbFinansBank,
    sbZiraatBank,
};
// Must equal the number of enumerators above; a new bank also needs an entry in each array indexed
// by bank.
constexpr int SupportedBankCount = 8;

// What a packet asks the bank to do. The payroll itself only pays salaries.
enum TZelBankFunctions : quint8 {
    zbfCekAkibet,
    zbfTahsilatCekleri,
    zbfMaasOdemeleri,
    zbfOdemeDetaylari,
    zbfExtre,
    zbfEFT,
    zbfCariUpdate,
    zbfFirmaCekleri,
    zbfOdemeAkibet,
    zbfOtomatikOdeme,
    zbfKurumSorgula,
};

// Indexed by TZelBankFunctions: zbfMaasOdemeleri has the value 2 and finds "MaasOdemeleri".
constexpr QStringView PacketTypes[] = {u"CekAkibet",   u"TahsilCekleri", u"MaasOdemeleri", u"OdemeDetaylari",
                                       u"Extre",       u"EFTSorgu",      u"CariGuncelle",  u"FirmaCekleri",
                                       u"OdemeAkibet", u"OtomatikOdeme", u"KurumSorgula"};

// Whether the function moves money or cheques, and so must not be sent twice.
constexpr bool IsOrder(TZelBankFunctions function) {
    return function == zbfTahsilatCekleri || function == zbfMaasOdemeleri || function == zbfOdemeDetaylari;
}

// The following arrays are indexed by TSupportedBank.
constexpr QStringView OnlineBankNames[] = {u"TEB",       u"Dış Bank",   u"Akbank",        u"HSBC", u"Tekstil Bankası",
                                           u"Denizbank", u"Finansbank", u"Ziraat Bankası"};
// Kept as text so that leading zeros survive, as in 0046.
constexpr QStringView OnlineBankCodes[] = {u"0032", u"0071", u"0046", u"0123", u"0109", u"0134", u"0111", u"0010"};
constexpr QStringView WebService = u"WS";
// Names the component to create for a bank, or WebService where there is none.
constexpr QStringView EngineNames[] = {u"TEBAllXMLs_d.TEBCls_d",
                                       u"disbankToZelvar.Zelvar",
                                       WebService,
                                       u"DBVB_XCHG_ONLINE.UPLD",
                                       WebService,
                                       WebService,
                                       WebService,
                                       WebService};

// Each bank takes the three orders and the two outcome queries. For the rest, TEB is accepted at
// once and the other banks only where listed: sbAkBank with zbfFirmaCekleri gives true, with
// zbfExtre false.
constexpr bool BankFunctionSupport(TSupportedBank bank, TZelBankFunctions function) {
    if (bank == sbTEB || IsOrder(function) || function == zbfCekAkibet || function == zbfOdemeAkibet) return true;
    if (function == zbfEFT) return bank == sbDisBank || bank == sbHSBC;
    return function == zbfFirmaCekleri && (bank == sbAkBank || bank == sbDenizBank);
}
