/*
 * Walks a syntax tree depth first and reports the names it finds to a callback. The overload for
 * blocks takes the statements in order, descends into their bodies and branches, and passes their
 * expressions to the other overload.
 */
#include "platform/script/script_tree.h"

using Visitor = std::function<void(const QString& name, bool isAssigned)>;

void VisitNames(const ScriptExpression& expression, const Visitor& visit) {
    // The name of a member isn't reported: for "a.b" the walk reports a, which is the left side.
    if (expression.kind == ScriptExpression::Kind::Name) visit(expression.name, false);
    if (expression.left) VisitNames(*expression.left, visit);
    if (expression.right) VisitNames(*expression.right, visit);
    for (const ScriptExpressionPtr& argument : expression.arguments)
        if (argument) VisitNames(*argument, visit);
}

void VisitNames(const ScriptBlock& block, const Visitor& visit) {
    for (const ScriptStatement& statement : block) {
        // In "a(1) = 2", a needn't be a variable: it may also be an indexed property of the host.
        if (statement.target && statement.target->kind == ScriptExpression::Kind::Name)
            visit(statement.target->name, true);
        else if (statement.target)
            VisitNames(*statement.target, visit);
        // The list holds addresses because a unique pointer can't be copied. Parts that the
        // statement lacks are null.
        for (const auto& part : {&statement.value, &statement.limit, &statement.step})
            if (*part) VisitNames(**part, visit);
        VisitNames(statement.body, visit);
        for (const ScriptBranch& branch : statement.branches) {
            for (const ScriptExpressionPtr& condition : branch.conditions) VisitNames(*condition, visit);
            VisitNames(branch.body, visit);
        }
    }
}
