#pragma once

#include <optional>

#include "framework/foundation/session_types.h"

class TControl;

// How many decimals amounts are shown with. Each user has them by program, for each kind of number.

// Sent to a form; WParam says what is asked.
constexpr int NumberFormatMessage = 1042;
constexpr int AsksWhetherProgramIsSet = 0;  // of a program and module
constexpr int AsksForProgram = 1;
constexpr int AsksForModule = 2;
// A form that keeps decimals of its own.
class INumberFormats {
public:
    virtual ~INumberFormats() = default;
    virtual const TZDSVal& NumberFormats() const = 0;
};

// Nothing when neither session, host nor look-up library knows them.
std::optional<TZDSVal> GetZDSVal(int user, int moduleNo, int programNo);
// 0 shows all decimals always, any other value only those that say something.
int GetZDSDecimalKind(int user, int moduleNo, int programNo);

// The same for the program of the form that holds the control.
std::optional<TZDSVal> GetControlZDSValues(TControl* control);
int GetControlZDSDecimalKind(TControl* control);

// "#,##0.00", for the running program.
QString GetNumberFormatMask(int zdsType);
// What a kind of number is called.
QString GetZDSTypeText(int zdsType);
