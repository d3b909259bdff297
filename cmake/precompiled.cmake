# Precompiled headers that serve every work tree. The compiler cache can share what was compiled with one only when it lies
# at the same path for all: so the headers are copied into the user's cache folder, under a digest of all that matters.

set(cache "$ENV{XDG_CACHE_HOME}")
if(cache STREQUAL "")
  set(cache "$ENV{HOME}/.cache")
endif()

execute_process(COMMAND ${CMAKE_CXX_COMPILER} --version OUTPUT_VARIABLE everything)
# The compiler would take the system's headers for changed ones when they are only installed anew.
file(GLOB installed /var/lib/dpkg/info/libc6-dev*.list /var/lib/dpkg/info/linux-libc-dev*.list
     /var/lib/dpkg/info/libstdc++*-dev*.list /var/lib/dpkg/info/libg[mt]*-dev*.list)
set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${installed})
foreach(package ${installed})
  file(TIMESTAMP ${package} time)
  string(APPEND everything ${time})
endforeach()

# engine/core.h, and all that it includes of the engine.
set(waiting engine/core.h)
while(waiting)
  list(POP_FRONT waiting header)
  if(NOT header IN_LIST core)
    list(APPEND core ${header})
    file(READ src/${header} text)
    string(APPEND everything "${text}")
    string(REGEX MATCHALL "#include \"[^\"]+" included "${text}")
    list(TRANSFORM included REPLACE "#include \"" "")
    list(APPEND waiting ${included})
    set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS src/${header})
  endif()
endwhile()

string(SHA1 digest "${everything}")
set(copies "${cache}/skarvolt/headers/${digest}")
file(LOCK ${copies} DIRECTORY)
if(NOT EXISTS ${copies}/tests.h)
  foreach(header ${core})
    file(READ src/${header} text)
    file(WRITE ${copies}/${header} "#line 1 \"src/${header}\"\n${text}")  # messages name the real file
  endforeach()
  file(WRITE ${copies}/game.h "#include \"engine/core.h\"\n")
  file(WRITE ${copies}/tests.h "#include <gmock/gmock.h>\n#include \"engine/core.h\"\n")
endif()
file(LOCK ${copies} DIRECTORY RELEASE)
file(CREATE_LINK ${copies} ${CMAKE_BINARY_DIR}/headers SYMBOLIC)  # by which ./play and ./check mark them as used

# Sets `result` to the given options, and those with which they use the header `game` or `tests`.
function(with_precompiled result header)
  string(SHA1 key "${ARGN}")
  set(made ${copies}/${header}-${key}.pch)
  file(LOCK ${made}.lock GUARD FUNCTION)
  if(NOT EXISTS ${made})
    execute_process(COMMAND ${CMAKE_CXX_COMPILER} -std=c++20 ${ARGN} -fpch-instantiate-templates -I${copies}
                            -x c++-header ${copies}/${header}.h -o ${made} COMMAND_ERROR_IS_FATAL ANY)
  endif()
  set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${made})
  set(${result} ${ARGN} "SHELL:-include-pch ${made}" PARENT_SCOPE)
endfunction()

include_directories(${copies})
