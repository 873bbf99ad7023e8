# The rooms of the house, floor by floor: each may include only from those that it names.
# A room is a folder with sources; it becomes a library of its name (match3/board -> match3_board).

function(room path)
  cmake_parse_arguments(PARSE_ARGV 1 ROOM "" "" "USES;LIBRARIES")
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_CURRENT_SOURCE_DIR}/src/${path}/*.cpp)
  string(REPLACE "/" "_" name ${path})
  add_library(${name} STATIC ${sources})
  compile_by_folder(${name})
  # Drawing and the board's rules are optimised even for tests, which spend their time there. A precompiled
  # header serves only one level of optimisation, so there are two.
  set(first core)
  if(name MATCHES "^(platform|match3_(board|match|mechanics|actions|turn))$")
    set(first platform)
    target_compile_options(${name} PRIVATE $<$<CONFIG:None>:-O1>)
  endif()
  set_property(GLOBAL APPEND PROPERTY rooms ${path})
  if(path MATCHES "^features/")
    set_property(GLOBAL APPEND PROPERTY features ${path})
  endif()
  if(name STREQUAL first)
    target_precompile_headers(${name} PRIVATE <everywhere.h>)
  else()
    target_precompile_headers(${name} REUSE_FROM ${first})
  endif()
  target_include_directories(${name} PUBLIC ${CMAKE_CURRENT_SOURCE_DIR}/src)
  list(TRANSFORM ROOM_USES REPLACE "/" "_")
  target_link_libraries(${name} PUBLIC ${ROOM_USES} ${ROOM_LIBRARIES})
endfunction()

# Floor 0
room(platform LIBRARIES PkgConfig::LIBRARIES Threads::Threads)

# Floor 1
room(core USES platform)
room(match3/board USES platform)
room(match3/match USES match3/board)
room(match3/mechanics USES platform match3/board match3/match)
room(match3/actions USES platform match3/board match3/match)
room(match3/turn USES platform match3/board match3/match match3/mechanics match3/actions)

# Floor 2
room(resource USES platform core)

# Floor 3
room(framework USES platform core resource)

# Floor 4
room(match3/art USES platform core resource framework)
room(match3/effects USES platform core match3/board match3/art)
room(match3/view USES platform core match3/board match3/mechanics resource framework match3/art
  match3/effects)
room(match3/animators USES platform core match3/board match3/actions framework match3/art match3/effects
  match3/view)

# Floor 5
room(server USES platform core)
room(published USES platform core match3/board server)
room(player USES platform core framework server)
room(services USES platform core resource framework server player)
room(statistics USES platform core framework player)
room(social USES platform core framework server player services statistics)
room(shop USES platform core match3/match resource framework server published player services statistics)
room(heroes USES platform core match3/board match3/match match3/turn framework server player services
  statistics shop)

# Floor 6
room(hud USES platform core resource framework server player services statistics social shop)

# Floor 7
room(game USES platform core match3/board match3/match match3/mechanics match3/turn resource framework
  match3/art match3/effects match3/view match3/animators server player services statistics social shop heroes
  hud)
room(map USES platform core match3/board match3/match resource framework server published player services
  social shop heroes hud game)
room(support USES platform core framework player services statistics game LIBRARIES ${CMAKE_DL_LIBS})
# A bug report names the functions that led to the error, so the program must keep their names.
target_link_options(support INTERFACE -rdynamic)

# Floor 8: no feature uses another
room(features/start USES platform core resource framework player services heroes hud game map)
room(features/lobby USES platform core framework player services shop hud game map)
room(features/home USES platform core resource framework player services statistics shop heroes hud game)
room(features/event USES platform core match3/match resource framework server player services hud game map)
room(features/entry USES platform core match3/board resource framework server player services shop heroes hud
  game)
room(features/results USES platform core match3/board resource framework server player services statistics
  social shop heroes hud game map)
room(features/boosters USES platform core resource framework player shop heroes hud game)
room(features/shop USES platform core match3/match resource framework server player services statistics shop
  hud game)
room(features/wheel USES platform core framework player services shop hud game resource server statistics
  social)
room(features/friends USES platform core resource framework player services social hud)
room(features/mail USES platform core resource framework player services statistics social shop heroes hud)
room(features/presents USES platform core match3/match resource framework server player services statistics hud)
room(features/prompts USES platform core match3/turn resource framework server player services statistics
  social shop hud game)
room(features/promo USES platform core match3/match resource framework server player services statistics shop
  game map hud)

# Each feature has a function that registers it, such as registerWheel() of features/wheel. They are called in the
# order in which the features stand here.
get_property(features GLOBAL PROPERTY features)
set(declarations)
set(names)
foreach(feature ${features})
  string(SUBSTRING ${feature} 9 1 initial) # after "features/"
  string(SUBSTRING ${feature} 10 -1 rest)
  string(TOUPPER ${initial} initial)
  string(APPEND declarations "void register${initial}${rest}(SystemManager& systemManager);\n")
  list(APPEND names register${initial}${rest})
endforeach()
list(JOIN names ", " names)
file(CONFIGURE OUTPUT generated/app/Features.h @ONLY CONTENT
  "#pragma once\n\nclass SystemManager;\n\n@declarations@\nconstexpr void (*FEATURES[])(SystemManager&) = {@names@};\n")

# Floor 9
room(developer USES platform core framework match3/view server player shop hud game map features/shop
  features/presents features/prompts features/promo)
room(app USES platform core match3/board resource framework server published player services statistics social
  shop heroes hud game map support developer ${features})
target_include_directories(app PUBLIC ${CMAKE_CURRENT_BINARY_DIR}/generated)

# Floor 10: what the game keeps for later. Nothing that plays uses it, only its own tests do.
get_property(rooms GLOBAL PROPERTY rooms)
room(attic USES ${rooms})
