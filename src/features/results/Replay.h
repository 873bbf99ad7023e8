// Begins the running level anew. A player without a life is offered one first.
#pragma once

void replayLevel(int level);
