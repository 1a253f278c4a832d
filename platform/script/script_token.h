#pragma once

#include <vector>

#include "platform/script/script_error.h"

// A position in a script's text. Line and column count from 1.
struct ScriptPosition {
    int line = 1;
    int column = 1;
};

struct ScriptToken {
    enum class Kind : quint8 {
        End,
        NewLine,
        Colon,
        Name,
        Word,     // a reserved word
        Literal,  // a number, text or date
        Fault,    // unreadable text; an error only when the parser reaches it
        Open,
        Close,
        Comma,
        Dot,
        Plus,
        Minus,
        Times,
        Slash,
        Backslash,
        Power,
        Ampersand,
        Equal,
        NotEqual,
        Less,
        LessEqual,
        Greater,
        GreaterEqual,
    };
    enum class Word : quint8 {
        None,
        And,
        ByRef,
        ByVal,
        Call,
        Case,
        Class,
        Const,
        Dim,
        Do,
        Each,
        Else,
        ElseIf,
        Empty,
        End,
        Eqv,
        Exit,
        False,
        For,
        Function,
        GoTo,
        If,
        Imp,
        In,
        Is,
        Loop,
        Me,
        Mod,
        New,
        Next,
        Not,
        Nothing,
        Null,
        On,
        Option,
        Or,
        Private,
        Public,
        ReDim,
        Resume,
        Select,
        Set,
        Sub,
        Then,
        To,
        True,
        Until,
        Wend,
        While,
        With,
        Xor,
    };

    Kind kind = Kind::End;
    Word word = Word::None;
    bool blankBefore = false;
    ScriptFault fault = ScriptFault::Syntax;
    ScriptPosition place;
    QString text;   // a name or word as it was written
    Variant value;  // of a literal
};

// Splits a script into tokens, without comments and line continuations. The last token is End.
std::vector<ScriptToken> TokenizeScript(QStringView source);

// Names that differ only by case are the same to a script.
QString FoldName(QStringView name);
bool SameScriptName(QStringView a, QStringView b);
