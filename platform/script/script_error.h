#pragma once

#include "platform/runtime/automation.h"

// The error numbers of VBScript, which formulas test and people look up.
enum class ScriptFault : int {
    InvalidCall = 5,
    Overflow = 6,
    OutOfMemory = 7,
    SubscriptOutOfRange = 9,
    ArrayLocked = 10,
    DivisionByZero = 11,
    TypeMismatch = 13,
    OutOfStringSpace = 14,
    CannotPerform = 17,
    OutOfStackSpace = 28,
    PermissionDenied = 70,
    ObjectNotSet = 91,
    LoopNotInitialized = 92,
    InvalidUseOfNull = 94,
    ObjectRequired = 424,
    CannotCreateObject = 429,
    MemberNotSupported = 438,
    LocaleNotSupported = 447,
    ArgumentNotOptional = 449,
    WrongArguments = 450,
    NotACollection = 451,
    KeyExists = 457,
    UndefinedVariable = 500,
    IllegalAssignment = 501,
    UnqualifiedReference = 505,
    ClassNotDefined = 506,

    TextTooDeep = 1001,
    Syntax = 1002,
    ExpectedOpen = 1005,
    ExpectedClose = 1006,
    ExpectedBracket = 1007,
    ExpectedIdentifier = 1010,
    ExpectedEqual = 1011,
    ExpectedIf = 1012,
    ExpectedTo = 1013,
    ExpectedEnd = 1014,
    ExpectedFunction = 1015,
    ExpectedSub = 1016,
    ExpectedThen = 1017,
    ExpectedWend = 1018,
    ExpectedLoop = 1019,
    ExpectedNext = 1020,
    ExpectedCase = 1021,
    ExpectedSelect = 1022,
    ExpectedExpression = 1023,
    ExpectedStatement = 1024,
    ExpectedEndOfStatement = 1025,
    ExpectedInteger = 1026,
    ExpectedWhileOrUntil = 1027,
    ExpectedWith = 1029,
    NameTooLong = 1030,
    InvalidNumber = 1031,
    InvalidCharacter = 1032,
    UnterminatedText = 1033,
    InvalidMe = 1037,
    InvalidExit = 1039,
    InvalidLoopVariable = 1040,
    NameRedefined = 1041,
    MustBeFirst = 1042,
    BracketsAroundArguments = 1044,
    ExpectedLiteral = 1045,
    ExpectedIn = 1046,
    ExpectedClass = 1047,
    OnlyInClass = 1048,
    ExpectedAccessor = 1049,
    ExpectedProperty = 1050,
    AccessorArguments = 1051,
    DefaultTwice = 1052,
    EventArguments = 1053,
    AccessorWithoutArgument = 1054,
    DefaultNotPublic = 1057,
    DefaultNotGet = 1058,

    NoRegularExpression = 5017,
    ElementNotFound = 32811,

    ObjectFailure = -2147418113,  // an error of a host object, which has a message but no number
};

QString ScriptErrorText(int number);

// An error in a script, with its line and column.
class EScriptError : public EAutomationError {
public:
    // The subject, a name or value, is added to the message: "Type mismatch: 'CInt'".
    explicit EScriptError(ScriptFault fault, const QString& subject = {});
    EScriptError(int number, const QString& description, const QString& source);
    QString ClassName() const override { return u"EScriptError"_s; }

    const QString& Description() const { return description_; }  // the message without its subject
    const QString& Subject() const { return subject_; }
    const QString& Source() const { return source_; }
    bool IsSyntaxError() const { return Number() > 1000 && Number() < 1100; }

    int Line = 0;  // from 1; 0 while the place is not known
    int Column = 0;

private:
    QString description_;
    QString subject_;
    QString source_;
};

[[noreturn]] void RaiseFault(ScriptFault fault, const QString& subject = {});
