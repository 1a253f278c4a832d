/*
 * Builds expression trees by precedence climbing. ReadBinary joins operands according to the
 * levels from FindBinaryOperator, ReadUnary handles signs and Not, and ReadPrimary reads the
 * innermost part, which ReadPath extends by members and calls. Parentheses and arguments lead back
 * to ReadExpression, so the recursion follows the text. MaxDepth limits it in two ways: Nesting
 * counts the calls in progress, and UpdateDepth measures the height of the tree.
 */
#include "platform/script/script_operators.h"
#include "platform/script/script_parser.h"

namespace {

constexpr int MaxDepth = 400;

// A higher level binds tighter. Operators of the same level are grouped from left to right.
struct BinaryOperator {
    ScriptOperator op;
    int level;
};

constexpr int NotLevel = 6;
constexpr int ComparisonLevel = 7;
constexpr int PowerLevel = 14;

// Returns nothing for a token that can't continue an expression, which is how ReadBinary finds the
// end.
std::optional<BinaryOperator> FindBinaryOperator(const ScriptToken& token) {
    using K = ScriptToken::Kind;
    using W = ScriptToken::Word;
    switch (token.kind) {
        // Also matches the sign of an assignment, so reading the target of x = 1 with
        // ReadExpression would swallow the whole statement as a comparison.
        case K::Equal: return BinaryOperator{ScriptOperator::Equal, ComparisonLevel};
        case K::NotEqual: return BinaryOperator{ScriptOperator::NotEqual, ComparisonLevel};
        case K::Less: return BinaryOperator{ScriptOperator::Less, ComparisonLevel};
        case K::LessEqual: return BinaryOperator{ScriptOperator::LessEqual, ComparisonLevel};
        case K::Greater: return BinaryOperator{ScriptOperator::Greater, ComparisonLevel};
        case K::GreaterEqual: return BinaryOperator{ScriptOperator::GreaterEqual, ComparisonLevel};
        case K::Ampersand: return BinaryOperator{ScriptOperator::Join, 8};
        case K::Plus: return BinaryOperator{ScriptOperator::Add, 9};
        case K::Minus: return BinaryOperator{ScriptOperator::Subtract, 9};
        case K::Backslash: return BinaryOperator{ScriptOperator::IntegerDivide, 11};
        case K::Times: return BinaryOperator{ScriptOperator::Multiply, 12};
        case K::Slash: return BinaryOperator{ScriptOperator::Divide, 12};
        case K::Power: return BinaryOperator{ScriptOperator::Power, PowerLevel};
        case K::Word: break;
        default: return std::nullopt;
    }
    switch (token.word) {
        case W::Imp: return BinaryOperator{ScriptOperator::Imp, 1};
        case W::Eqv: return BinaryOperator{ScriptOperator::Eqv, 2};
        case W::Xor: return BinaryOperator{ScriptOperator::Xor, 3};
        case W::Or: return BinaryOperator{ScriptOperator::Or, 4};
        case W::And: return BinaryOperator{ScriptOperator::And, 5};
        case W::Is: return BinaryOperator{ScriptOperator::Is, ComparisonLevel};
        case W::Mod: return BinaryOperator{ScriptOperator::Modulo, 10};
        default: return std::nullopt;
    }
}

}  // namespace

ScriptParser::Nesting::Nesting(ScriptParser& parser) : parser_(parser) {
    if (++parser_.nesting_ > MaxDepth) parser_.Fail(ScriptFault::TextTooDeep);
}

ScriptExpressionPtr ScriptParser::Make(ScriptExpression::Kind kind, ScriptPosition place,
                                       ScriptExpressionPtr left) const {
    auto expression = std::make_unique<ScriptExpression>();
    expression->kind = kind;
    expression->place = place;
    // Must come before the move, which leaves left null.
    if (left) UpdateDepth(*expression, *left);
    expression->left = std::move(left);
    return expression;
}

ScriptExpressionPtr ScriptParser::MakeNamed(ScriptExpression::Kind kind, const ScriptToken& token,
                                            ScriptExpressionPtr left) const {
    ScriptExpressionPtr expression = Make(kind, token.place, std::move(left));
    expression->name = token.text;
    return expression;
}

void ScriptParser::UpdateDepth(ScriptExpression& parent, const ScriptExpression& child) {
    // A tree can grow high without deep recursion: the loop in ReadBinary adds a level for each
    // further term of a + b + c, and ReadPath one for each member. Nesting doesn't see this, but
    // code that walks or destroys the tree recursively would.
    parent.depth = std::max(parent.depth, child.depth + 1);
    if (parent.depth > MaxDepth) Fail(ScriptFault::TextTooDeep, child.place);
}

ScriptExpressionPtr ScriptParser::MakeBinary(ScriptOperator op, ScriptPosition place, ScriptExpressionPtr left,
                                             ScriptExpressionPtr right) const {
    // Collects a & b & c in one Join with three arguments, so a long chain doesn't grow higher
    // with each part. In (a & b) & c the left side is a Group and stays separate.
    if (op == ScriptOperator::Join && left->kind == ScriptExpression::Kind::Join) {
        UpdateDepth(*left, *right);
        left->arguments.push_back(std::move(right));
        return left;
    }
    ScriptExpressionPtr expression = Make(ScriptExpression::Kind::Binary, place);
    UpdateDepth(*expression, *left);
    UpdateDepth(*expression, *right);
    expression->op = op;
    if (op == ScriptOperator::Join) {
        expression->kind = ScriptExpression::Kind::Join;
        expression->arguments.push_back(std::move(left));
        expression->arguments.push_back(std::move(right));
    } else {
        expression->left = std::move(left);
        expression->right = std::move(right);
    }
    return expression;
}

ScriptExpressionPtr ScriptParser::ReadBinary(int level) {
    // With 1 + 2 * 3, the plus (9) asks for a right side of level 10 or more, which takes in 2 * 3
    // (12). With 8 - 3 - 2, the second minus (9) is too weak for level 10, so the loop here
    // applies it to 8 - 3. Power follows the same rule: 2 ^ 3 ^ 2 is (2 ^ 3) ^ 2 = 64.
    ScriptExpressionPtr left = ReadUnary();
    for (auto binary = FindBinaryOperator(Next()); binary && binary->level >= level;
         binary = FindBinaryOperator(Next())) {
        const ScriptPosition place = Next().place;
        Skip();
        left = MakeBinary(binary->op, place, std::move(left), ReadBinary(binary->level + 1));
    }
    return left;
}

ScriptExpressionPtr ScriptParser::ReadUnary() {
    // Signs, parentheses and arguments all come through here when they nest, so counting in this
    // one place is enough. ReadBinary calls itself only with a higher level, which bounds that
    // recursion anyway.
    const Nesting nesting(*this);
    const ScriptPosition place = Next().place;
    if (Accept(Word::Not)) {
        // Reads comparisons but not And: Not a = b means Not (a = b), while Not a And b means (Not
        // a) And b.
        ScriptExpressionPtr expression = Make(ScriptExpression::Kind::Unary, place, ReadBinary(NotLevel + 1));
        expression->op = ScriptOperator::Not;
        return expression;
    }
    // A sign binds tighter than any operator, whatever the manuals say: -2 ^ 2 is 4.
    if (Accept(Kind::Plus)) return ReadUnary();
    // The operand includes its whole path, so -a.b negates the member b.
    if (!Accept(Kind::Minus)) return ReadOperand();
    ScriptExpressionPtr operand = ReadUnary();
    // Folding the sign into the number lets ReadConstantValue accept -5 as a literal. Other
    // literals, such as a text, get a Unary node, and so does -(5), which is a Group.
    if (operand->kind == ScriptExpression::Kind::Literal && operand->value.IsNumber()) {
        operand->value = NegateValue(operand->value);
        // Records that the literal had a sign. Its place is still that of the number, not of the
        // minus.
        operand->op = ScriptOperator::Negate;
        return operand;
    }
    operand = Make(ScriptExpression::Kind::Unary, place, std::move(operand));
    operand->op = ScriptOperator::Negate;
    return operand;
}

ScriptExpressionPtr ScriptParser::ReadOperand() { return ReadPath(ReadPrimary()); }

ScriptExpressionPtr ScriptParser::ReadPrimary() {
    // Refers to the token itself, not to the position, so it can still be used after Skip.
    const ScriptToken& token = Next();
    const auto literal = [&](Variant value) {
        ScriptExpressionPtr expression = Make(ScriptExpression::Kind::Literal, token.place);
        expression->value = std::move(value);
        Skip();
        return expression;
    };
    switch (token.kind) {
        case Kind::Literal: return literal(token.value);
        case Kind::Name: Skip(); return MakeNamed(ScriptExpression::Kind::Name, token);
        case Kind::Dot:
            // The dot is not skipped: ReadPath finds it next and reads .Name as a member of the
            // WithObject.
            if (openBlocks_.withs == 0) Fail(ScriptFault::UnqualifiedReference);
            return Make(ScriptExpression::Kind::WithObject, token.place);
        case Kind::Open: {
            Skip();
            // Parentheses keep a node of their own, which tells (a) from a and stops MakeBinary
            // from merging a Join inside them.
            ScriptExpressionPtr group = Make(ScriptExpression::Kind::Group, token.place, ReadExpression());
            Expect(Kind::Close, ScriptFault::ExpectedClose);
            return group;
        }
        case Kind::Word: break;
        default: Fail(ScriptFault::Syntax);
    }
    switch (token.word) {
        case Word::True: return literal(true);
        case Word::False: return literal(false);
        case Word::Null: return literal(Variant::Null());
        case Word::Empty: return literal(Variant());
        case Word::Nothing: return literal(std::shared_ptr<AutomationObject>());
        case Word::Me:
            if (!class_) Fail(ScriptFault::InvalidMe);
            Skip();
            return Make(ScriptExpression::Kind::Me, token.place);
        case Word::New: Skip(); return MakeNamed(ScriptExpression::Kind::New, ReadName());
        default: Fail(ScriptFault::Syntax);
    }
}

// Reads any number of .Member and (arguments) after an operand.
ScriptExpressionPtr ScriptParser::ReadPath(ScriptExpressionPtr path) {
    // Each round wraps what was read so far: f(1)(2).x becomes a Member of a Call of a Call of f.
    // A literal can't be called, so a parenthesis after it is left to the caller.
    while (true) {
        if (Is(Kind::Dot))
            path = ReadMember(std::move(path));
        else if (Is(Kind::Open) && path->kind != ScriptExpression::Kind::Literal)
            path = ReadCallArguments(std::move(path));
        else
            return path;
    }
}

ScriptExpressionPtr ScriptParser::ReadMember(ScriptExpressionPtr object) {
    Skip();
    return MakeNamed(ScriptExpression::Kind::Member, ReadName(), std::move(object));
}

ScriptExpressionPtr ScriptParser::ReadCallArguments(ScriptExpressionPtr callee) {
    // Read before callee is moved. Without a callee, the call gets the place of its opening
    // parenthesis.
    const ScriptPosition place = callee ? callee->place : Next().place;
    ScriptExpressionPtr call = Make(ScriptExpression::Kind::Call, place, std::move(callee));
    Expect(Kind::Open, ScriptFault::ExpectedOpen);
    // ReadArguments adds at least one entry, so f() must bypass it to have no arguments.
    if (!Is(Kind::Close)) ReadArguments(*call);
    Expect(Kind::Close, ScriptFault::ExpectedClose);
    return call;
}

// Arguments may be left out: f(1, , 3)
void ScriptParser::ReadArguments(ScriptExpression& call) {
    const auto readOne = [&] {
        // A null entry keeps the later arguments in position: f(1, , 3) has three entries, the
        // second null, and f(1, ) has two. The end of a statement counts as well, for lists
        // without parentheses.
        const bool isLeftOut = Is(Kind::Comma) || Is(Kind::Close) || AtEndOfStatement();
        call.arguments.push_back(isLeftOut ? nullptr : ReadExpression());
        if (!isLeftOut) UpdateDepth(call, *call.arguments.back());
    };
    readOne();
    while (Accept(Kind::Comma)) readOne();
}
