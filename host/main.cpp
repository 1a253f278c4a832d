#include <cstdio>

#include "platform/components/component.h"

int main() {
    TComponent root;
    std::puts(qPrintable(root.ClassName()));
}
