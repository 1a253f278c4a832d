#pragma once

#include <initializer_list>

#include "platform/data/dialect/sql_syntax.h"
#include "platform/data/dialect/sql_token.h"

// Parses a batch for SQL Server into a tree. For anything unknown it raises ESqlError, which quotes the place.
class SqlParser {
public:
    explicit SqlParser(QStringView text);

    std::vector<SqlStatementPtr> ParseBatch();
    // Parses a column type on its own, such as varchar(15).
    SqlType Type() { return ParseDeclaredType(); }

    // The numbers of the literals whose values are part of the tree, such as the 15 of varchar(15). A statement with
    // other values for them needs a translation of its own.
    const std::vector<int>& FixedLiterals() const { return fixedLiterals_; }

private:
    // Limits the depth of nested brackets, so that no text can exhaust the stack.
    class Depth {
    public:
        explicit Depth(SqlParser& parser) : parser_(parser) {
            if (++parser_.depth_ > MaxDepth) parser_.RefuseDepth();
        }
        ~Depth() { --parser_.depth_; }
        Depth(const Depth&) = delete;
        Depth& operator=(const Depth&) = delete;

    private:
        static constexpr int MaxDepth = 400;
        SqlParser& parser_;
    };
    static constexpr int MaxTerms = 800;  // in a sum or product; also protects the stack

    using Words = std::initializer_list<const char16_t*>;

    // Tokens
    static bool IsOneOf(QStringView word, Words words);
    static bool IsReserved(QStringView word);
    static bool IsHint(QStringView word);
    const SqlToken& Peek(int ahead = 0) const {
        return tokens_[std::min(tokenIndex_ + size_t(ahead), tokens_.size() - 1)];
    }
    QStringView TextOf(const SqlToken& token) const { return text_.sliced(token.from, token.to - token.from); }
    bool IsWord(QStringView word, int ahead = 0) const;
    bool IsSign(QStringView sign, int ahead = 0) const;
    bool SkipWord(QStringView word);
    bool SkipWords(Words words);  // all of them or none
    bool SkipSign(QStringView sign);
    void ExpectWord(QStringView word);
    void ExpectSign(QStringView sign);
    bool IsName() const;  // whether a name follows: a quoted one, or a word that is not reserved
    QString ReadName();
    QString ReadAnyName();  // also a reserved word, which may be a name after a point
    int ReadFixedInteger();
    [[noreturn]] void Refuse() const;
    [[noreturn]] void Refuse(int error, const QString& why, qsizetype place) const;
    [[noreturn]] void RefuseDepth() const;

    // Statements
    void ParseStatement(std::vector<SqlStatementPtr>& statements);
    void ParseBlock(std::vector<SqlStatementPtr>& statements);
    void ParseSet(std::vector<SqlStatementPtr>& statements);
    SqlStatementPtr NewStatement(SqlStatementKind kind) const;
    SqlStatementPtr ParseInsert();
    SqlStatementPtr ParseUpdate();
    SqlStatementPtr ParseDelete();
    SqlStatementPtr ParseExecute();
    SqlStatementPtr ParseCallWithBrackets();
    SqlStatementPtr ParseIf();
    SqlStatementPtr ParseCreateTable();
    SqlNodePtr ParseArgument();
    std::unique_ptr<SqlSource> ParseTableName();

    // Selects
    std::unique_ptr<SqlSelect> ParseSelect();
    std::unique_ptr<SqlSelect> ParseSelectWithoutOrder();
    SqlNodePtr ParseTop();
    SqlItem ParseItem();
    QString ParseAlias(bool texts);
    std::vector<std::unique_ptr<SqlSource>> ParseSources();
    std::unique_ptr<SqlSource> ParseSource();
    bool ParseHints();  // skips hints; returns whether they ask for a lock
    std::vector<SqlOrderTerm> ParseOrder();

    // Conditions and values
    SqlNodePtr ParseCondition();
    SqlNodePtr ParseAndChain();
    SqlNodePtr ParseNegation();
    SqlNodePtr ParsePredicate();
    SqlNodePtr ParseValue();
    SqlNodePtr ParseProduct();
    SqlNodePtr ParseOperation(SqlNodePtr left, SqlNodePtr (SqlParser::*next)());
    SqlNodePtr ParseSignedValue();
    SqlNodePtr ParseCollatedValue();
    SqlNodePtr ParseSimpleValue();
    SqlNodePtr ParseBrackets();
    SqlNodePtr ParseCase();
    SqlNodePtr ParseCast();
    SqlNodePtr ParseConvert();
    SqlNodePtr ParseNameOrCall();
    SqlNodePtr ParseCall(const QString& name, qsizetype place);
    std::unique_ptr<SqlWindow> ParseWindow();
    SqlType ParseDeclaredType(QString* declared = nullptr);
    std::vector<SqlNodePtr> ParseValueList();

    SqlNodePtr NewNode(SqlNodeKind kind) const;

    QStringView text_;
    std::vector<SqlToken> tokens_;
    std::vector<int> valueIndexes_;  // for each token, its number among the literals or among the parameters
    std::vector<int> fixedLiterals_;
    size_t tokenIndex_ = 0;
    int depth_ = 0;
    int rowLimit_ = 0;
};
