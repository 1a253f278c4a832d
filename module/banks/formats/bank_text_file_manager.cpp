/*
 * Keeps one object of each layout that the database's version offers and finds it by its position.
 * BankList returns the names in the same order, so an index into the names also fits
 * GetBankByIndex. Choosing a layout passes its set of enabled inputs to the window's callback.
 */
#include "module/banks/formats/bank_text_file_manager.h"

#include "framework/foundation/amounts.h"
#include "framework/foundation/versions.h"
#include "module/common/payroll_settings.h"

// Declarations are enough here, because the classes only serve as template arguments and are never
// created or used directly in this source.
class THalkbank;
class THSBC;
class TIsBankasi;
class TIsbankExcel;
class TSekerbank;
class TYapiKredi;
class TZiraatBankasi;
class THSBCOnline;
class TAkbankOnline;
class TTekstilOnline;
class TYapiKrediSerbest;
class TIsBankasiSerbest;
class TIngBank;
class TAkbankIBAN;
class TAkbankIBANWithFx;
class TCitibankIBAN;
class TDenizbankIBAN;
class TFinansbankIBAN;
class TFinansbankExcel;
class TFortisIBAN;
class TGarantiIBAN;
class TGarantiIBANWithFx;
class TIsBankasiIBAN;
class TTEBSerbestIBAN;
class TTEBIBAN;
class TVakifbankIBAN;
class TVakifBankExcel;
class TGarantiExcel;
class TIsBankasiIBAN2;
class TIsBankasiIBAN3;

// Stored templates refer to a layout by its position in this list, so add new layouts at the end.
TBankTextFileManager::TBankTextFileManager() {
    AddBank(CreateLayout<THalkbank>());
    AddBank(CreateLayout<THSBC>());
    AddBank(CreateLayout<TIsBankasi>());
    AddBank(CreateLayout<TIsbankExcel>());
    AddBank(CreateLayout<TSekerbank>());
    AddBank(CreateLayout<TYapiKredi>());
    AddBank(CreateLayout<TZiraatBankasi>());
    AddBank(CreateLayout<THSBCOnline>());
    AddBank(CreateLayout<TAkbankOnline>());
    AddBank(CreateLayout<TTekstilOnline>());
    AddBank(CreateLayout<TYapiKrediSerbest>());
    AddBank(CreateLayout<TIsBankasiSerbest>());
    AddBank(CreateLayout<TIngBank>());
    // Positions 0 to 12 exist in every version, and 13 to 26 only from here on.
    if (!IsVersionAtLeast4014()) return;
    AddBank(CreateLayout<TAkbankIBAN>());
    AddBank(CreateLayout<TAkbankIBANWithFx>());
    AddBank(CreateLayout<TCitibankIBAN>());
    AddBank(CreateLayout<TDenizbankIBAN>());
    AddBank(CreateLayout<TFinansbankIBAN>());
    AddBank(CreateLayout<TFinansbankExcel>());
    AddBank(CreateLayout<TFortisIBAN>());
    AddBank(CreateLayout<TGarantiIBAN>());
    AddBank(CreateLayout<TGarantiIBANWithFx>());
    AddBank(CreateLayout<TIsBankasiIBAN>());
    AddBank(CreateLayout<TTEBSerbestIBAN>());
    AddBank(CreateLayout<TTEBIBAN>());
    AddBank(CreateLayout<TVakifbankIBAN>());
    AddBank(CreateLayout<TVakifBankExcel>());
    // Positions 27 to 29 need both version checks. A layout added at the end comes under both as
    // well.
    if (!IsApprovedVersionAtLeast(7, 0, 2)) return;
    AddBank(CreateLayout<TGarantiExcel>());
    AddBank(CreateLayout<TIsBankasiIBAN2>());
    AddBank(CreateLayout<TIsBankasiIBAN3>());
}

QStringList TBankTextFileManager::BankList() const {
    QStringList names;
    for (const auto& layout : FBankList) names.append(layout->GetFormatName());
    return names;
}

// Any other index outside the list makes GetBankByIndex throw, and the earlier selection stays.
// The pointer is valid as long as the manager lives, since the list owns the layouts and never
// removes one.
void TBankTextFileManager::ChangeSelectedBank(int index) {
    if (index == -1) return;
    FSelectedBank = &GetBankByIndex(index);
    // The callback is optional, and calling an empty std::function would throw.
    if (OnArrangeForm) OnArrangeForm(FSelectedBank->AccessibilityOfForm);
}

QString FormatTransferAmount(int decimals, double value) { return FormatFloatText(value, decimals, true); }
