#pragma once

#include <optional>

#include "framework/foundation/session_types.h"

class TControl;

// The number of decimals that amounts are shown with. It is set for each user, program and kind of number.

// A window message that asks a form which program it belongs to. WParam is one of the values below.
constexpr int NumberFormatMessage = 1042;
constexpr int AsksWhetherProgramIsSet = 0;  // whether the form has a module and program number
constexpr int AsksForProgram = 1;
constexpr int AsksForModule = 2;
// A form that has its own number of decimals for each kind of number.
class INumberFormats {
public:
    virtual ~INumberFormats() = default;
    virtual const TZDSVal& NumberFormats() const = 0;
};

// Returns nothing when neither the session nor the host nor the look-up library has the decimals.
std::optional<TZDSVal> GetZDSVal(int user, int moduleNo, int programNo);
// Returns 0 when all decimals are always shown, and another value when zeros at the end are left out.
int GetZDSDecimalKind(int user, int moduleNo, int programNo);

// The same two functions for the program whose form holds the control.
std::optional<TZDSVal> GetControlZDSValues(TControl* control);
int GetControlZDSDecimalKind(TControl* control);

// Returns a format such as "#,##0.00", with the decimals of the running program.
QString GetNumberFormatMask(int zdsType);
// Returns the name of a kind of number.
QString GetZDSTypeText(int zdsType);
