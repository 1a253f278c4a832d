#pragma once

#include "framework/foundation/basis_auto_intf_object.h"
#include "module/engine/calculation/brut2net_inputs.h"
#include "module/engine/calculation/puantaj_record.h"

// What the formulas of payroll items see of the employee-month: views of the calculation's own records. They show what
// stands there at the moment and write nothing; the records must live longer.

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

// The calculated month.
class TPuantajBilgileriCOM : public RecordObject<puantaj_record> {
public:
    TPuantajBilgileriCOM(const puantaj_record* Data, QString SicilNo);
    const QString& SicilNo() const { return FSicilNo; }

protected:
    const AutomationMembers& Members() const override;

private:
    QString FSicilNo;
};

// What it is calculated from.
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
