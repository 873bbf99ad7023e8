// Four dots stand for all pages of a list of friends: one for the first, one for the last and two for those
// between.
#pragma once

#include "platform/basics/Event.h"

class Container;
class Pager;

int dotOfPage(int page, int pagesCount); // both count from 1

[[nodiscard]] Listener setFourDots(Pager& pager, Container& dots);
