# The rooms of the house, floor by floor: each may include from those it names and from what they name.
# A room is a folder with sources; it becomes a library of its name (match3/board -> match3_board).

function(room path)
  cmake_parse_arguments(PARSE_ARGV 1 ROOM "" "" "USES;LIBRARIES")
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_CURRENT_SOURCE_DIR}/src/${path}/*.cpp)
  list(FILTER sources EXCLUDE REGEX "/main\\.cpp$")
  string(REPLACE "/" "_" name ${path})
  if(sources)
    add_library(${name} STATIC ${sources})
    if(name STREQUAL platform)
      target_precompile_headers(platform PRIVATE ${CMAKE_CURRENT_SOURCE_DIR}/src/everywhere.h)
    else()
      target_precompile_headers(${name} REUSE_FROM platform)
    endif()
    set(visibility PUBLIC)
  else()
    add_library(${name} INTERFACE)
    set(visibility INTERFACE)
  endif()
  target_include_directories(${name} ${visibility} ${CMAKE_CURRENT_SOURCE_DIR}/src)
  list(TRANSFORM ROOM_USES REPLACE "/" "_")
  target_link_libraries(${name} ${visibility} ${ROOM_USES} ${ROOM_LIBRARIES})
endfunction()

# Floor 0
room(platform LIBRARIES PkgConfig::LIBRARIES Threads::Threads)

# Floor 1
room(core USES platform)
room(match3/board USES platform)
room(match3/match USES match3/board)
room(match3/mechanics USES match3/match)
room(match3/actions USES match3/mechanics)
room(match3/turn USES match3/actions)

# Floor 2
room(resource USES core)

# Floor 3
room(framework USES resource)

# Floor 4
room(match3/effects USES framework match3/board)
room(match3/view USES match3/effects match3/turn)
room(match3/animators USES match3/view)

# Floor 5
room(server USES framework)
room(player USES server)
room(services USES player)
room(statistics USES services)
room(social USES statistics)
room(shop USES social)
room(heroes USES shop match3/turn)
room(hud USES heroes)

# Floor 6
room(game USES hud match3/animators)

# Floor 7
room(dialogs USES game)
room(lobby USES dialogs)
room(home USES lobby)
room(event USES home)
room(promo USES event)
room(support USES promo)

# Floor 8
room(app USES support)
