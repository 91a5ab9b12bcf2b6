# What every folder of the project is built with.

set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_POSITION_INDEPENDENT_CODE ON)
set(CMAKE_CXX_FLAGS_RELEASE "-O2")
set(CMAKE_CXX_FLAGS_CHECKED "-O1 -g1 -fsanitize=address,undefined -fno-sanitize-recover=all -fno-omit-frame-pointer")
set(CMAKE_CXX_FLAGS_THREADS "-O1 -g1 -fsanitize=thread")
foreach(type CHECKED THREADS)
  set(CMAKE_SHARED_LINKER_FLAGS_${type} "")
  set(CMAKE_EXE_LINKER_FLAGS_${type} "")
endforeach()

# A product fused with a sum changes the last bit, and with it which pixel a point falls on: callers keep the flag too.
add_library(kykernel_options INTERFACE)
# Hosts also get the flag by which a fault in a handler reaches the caller as an exception.
target_compile_options(kykernel_options INTERFACE -ffp-contract=off $<INSTALL_INTERFACE:-fnon-call-exceptions>)
target_compile_features(kykernel_options INTERFACE cxx_std_20)
target_include_directories(
  kykernel_options INTERFACE $<BUILD_INTERFACE:${PROJECT_SOURCE_DIR}>
                             $<INSTALL_INTERFACE:${CMAKE_INSTALL_INCLUDEDIR}/kykernel>)

# Warnings of our own sources only. Unique symbols would keep the library from being unloaded.
add_library(kykernel_own INTERFACE)
target_compile_options(kykernel_own INTERFACE -Wall -Wextra -Wno-unused-parameter
                                              $<$<CXX_COMPILER_ID:GNU>:-fno-gnu-unique>)
target_compile_definitions(kykernel_own INTERFACE $<$<CONFIG:Debug,Checked>:KYKERNEL_PRINTS_TRACES>)
target_link_libraries(kykernel_own INTERFACE kykernel_options)

# The folder's sources as one object library inside the kernel.
function(kykernel_folder name)
  file(GLOB sources CONFIGURE_DEPENDS *.cpp)
  if(sources)
    add_library(${name} OBJECT ${sources})
    target_link_libraries(${name} PRIVATE kykernel_own ${ARGN})
    target_sources(kykernel PRIVATE $<TARGET_OBJECTS:${name}>)
    target_link_libraries(kykernel PRIVATE ${ARGN})
  endif()
endfunction()
