#pragma once

#include <initializer_list>

#include "platform/data/dialect/sql_syntax.h"
#include "platform/data/dialect/sql_token.h"

// Reads a SQL Server batch into its tree. What it does not know raises ESqlError with the place quoted.
class SqlParser {
public:
    explicit SqlParser(QStringView text);

    std::vector<SqlStatementPtr> Batch();
    // A type alone, as a column is declared: varchar(15).
    SqlType Type() { return DeclaredType(); }

    // Literals whose value shaped the tree, by their number: another value needs another translation.
    const std::vector<int>& FixedLiterals() const { return fixed_; }

private:
    // Brackets within brackets end somewhere, so that no text can exhaust the stack.
    class Depth {
    public:
        explicit Depth(SqlParser& parser) : parser_(parser) {
            if (++parser_.depth_ > Most) parser_.RefuseDepth();
        }
        ~Depth() { --parser_.depth_; }
        Depth(const Depth&) = delete;
        Depth& operator=(const Depth&) = delete;

    private:
        static constexpr int Most = 400;
        SqlParser& parser_;
    };
    static constexpr int MostTerms = 800;  // of a sum or product, for the same reason

    using Words = std::initializer_list<const char16_t*>;

    // Tokens
    static bool IsOneOf(QStringView word, Words words);
    static bool IsReserved(QStringView word);
    static bool IsHint(QStringView word);
    const SqlToken& Peek(int ahead = 0) const { return tokens_[std::min(at_ + size_t(ahead), tokens_.size() - 1)]; }
    QStringView TextOf(const SqlToken& token) const { return text_.sliced(token.from, token.to - token.from); }
    bool IsWord(QStringView word, int ahead = 0) const;
    bool IsSign(QStringView sign, int ahead = 0) const;
    bool TakeWord(QStringView word);
    bool TakeWords(Words words);  // all of them or none
    bool TakeSign(QStringView sign);
    void ExpectWord(QStringView word);
    void ExpectSign(QStringView sign);
    bool IsName() const;  // a word that is not reserved, or a quoted name
    QString TakeName();
    QString TakeAnyName();  // behind a point even a reserved word names something
    int TakeFixedInteger();
    [[noreturn]] void Refuse() const;
    [[noreturn]] void Refuse(int error, const QString& why, qsizetype place) const;
    [[noreturn]] void RefuseDepth() const;

    // Statements
    void StatementInto(std::vector<SqlStatementPtr>& statements);
    void Block(std::vector<SqlStatementPtr>& statements);
    void Set(std::vector<SqlStatementPtr>& statements);
    SqlStatementPtr New(SqlStatementKind kind) const;
    SqlStatementPtr Insert();
    SqlStatementPtr Update();
    SqlStatementPtr Delete();
    SqlStatementPtr Execute();
    SqlStatementPtr CallInBrackets();
    SqlStatementPtr If();
    SqlStatementPtr CreateTable();
    SqlNodePtr Argument();
    std::unique_ptr<SqlSource> Target();

    // Selects
    std::unique_ptr<SqlSelect> Select();
    std::unique_ptr<SqlSelect> SelectCore();
    SqlNodePtr Top();
    SqlItem Item();
    QString Alias(bool texts);
    std::vector<std::unique_ptr<SqlSource>> Sources();
    std::unique_ptr<SqlSource> Source();
    bool Hints();  // whether they ask for a lock
    std::vector<SqlOrderTerm> Order();

    // Conditions and values
    SqlNodePtr Condition();
    SqlNodePtr AllOf();
    SqlNodePtr Negation();
    SqlNodePtr Predicate();
    SqlNodePtr Value();
    SqlNodePtr Product();
    SqlNodePtr Joined(SqlNodePtr left, SqlNodePtr (SqlParser::*next)());
    SqlNodePtr Signed();
    SqlNodePtr Primary();
    SqlNodePtr Atom();
    SqlNodePtr Bracketed();
    SqlNodePtr Case();
    SqlNodePtr Cast();
    SqlNodePtr Convert();
    SqlNodePtr NameOrCall();
    SqlNodePtr Call(const QString& name, qsizetype place);
    std::unique_ptr<SqlWindow> Window();
    SqlType DeclaredType(QString* declared = nullptr);
    std::vector<SqlNodePtr> ValueList();

    SqlNodePtr NewNode(SqlNodeKind kind) const;

    QStringView text_;
    std::vector<SqlToken> tokens_;
    std::vector<int> numbers_;  // of each token among the literals or parameters
    std::vector<int> fixed_;
    size_t at_ = 0;
    int depth_ = 0;
    int rowLimit_ = 0;
};
