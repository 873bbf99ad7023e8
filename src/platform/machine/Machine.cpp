#include "platform/machine/Machine.h"

#include <cassert>

static Machine* currentMachine = nullptr;

Machine::Machine(Clock& clock, const std::filesystem::path& installRoot,
                 const std::filesystem::path& storageRoot)
    : clock(clock),
      install(installRoot, clock),
      storage(storageRoot, clock),
      http(clock),
      network(clock),
      store(storage, clock),
      phone(clock) {
    assert(!currentMachine);
    currentMachine = this;
}

Machine::~Machine() {
    currentMachine = nullptr;
}

Machine& Machine::current() {
    assert(currentMachine && "nothing can be read, sent or stored without a machine");
    return *currentMachine;
}
