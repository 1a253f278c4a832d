#pragma once

#include "framework/foundation/basis_auto_intf_object.h"
#include "module/engine/calculation/brut2net_inputs.h"
#include "module/engine/calculation/puantaj_record.h"

// Script objects through which the formulas of payroll items read the employee-month. They refer to the calculation's
// own records, which must outlive them, and can't change these.

constexpr QStringView PayrollTypeLibrary = u"ZelMir_5_0.tlb";
constexpr QStringView PayrollLibraryId = u"{F6801932-B0B4-4D9D-843D-9C0C83163C1C}";

template <class Record>
class RecordObject : public TBasisAutoIntfObject {
public:
    const Record& Data() const { return *FData; }

protected:
    RecordObject(const Record* Data, QStringView interfaceId)
        : TBasisAutoIntfObject(PayrollTypeLibrary, interfaceId, PayrollLibraryId), FData(Data) {}

private:
    const Record* FData;
};

// The calculated employee-month.
class TPuantajBilgileriCOM : public RecordObject<puantaj_record> {
public:
    TPuantajBilgileriCOM(const puantaj_record* Data, QString SicilNo);
    const QString& SicilNo() const { return FSicilNo; }

protected:
    const AutomationMembers& Members() const override;

private:
    QString FSicilNo;
};

// The inputs from which the employee-month is calculated.
class TKYKMGenelBilgiCOM : public RecordObject<Brut2NetMasR> {
public:
    explicit TKYKMGenelBilgiCOM(const Brut2NetMasR* Data);

protected:
    const AutomationMembers& Members() const override;
};

// One payroll line.
class TKYKMDetayBilgiCOM : public RecordObject<Brut2NetTraR> {
public:
    explicit TKYKMDetayBilgiCOM(const Brut2NetTraR* Data);

protected:
    const AutomationMembers& Members() const override;
};

// All lines of the month.
class TKYKMDetayBilgileriCOM : public RecordObject<std::vector<Brut2NetTraR>> {
public:
    explicit TKYKMDetayBilgileriCOM(const std::vector<Brut2NetTraR>* List);

protected:
    const AutomationMembers& Members() const override;
};
