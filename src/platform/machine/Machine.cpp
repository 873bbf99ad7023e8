#include "platform/machine/Machine.h"

#include "platform/machine/PerRun.h"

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
    Run::end(); // forgets what was set while no machine stood
}

Machine::~Machine() {
    Run::end();
    currentMachine = nullptr;
}

Machine& Machine::current() {
    assert(currentMachine && "nothing can be read, sent or stored without a machine");
    return *currentMachine;
}
