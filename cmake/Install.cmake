# What others get: the library with its fonts beside it, the headers, and a package file for find_package(KyKernel).
include(CMakePackageConfigHelpers)
set(package ${CMAKE_INSTALL_LIBDIR}/cmake/KyKernel)
install(TARGETS kykernel kykernel_options EXPORT KyKernel)
install(EXPORT KyKernel NAMESPACE KyKernel:: DESTINATION ${package} FILE KyKernelConfig.cmake)
write_basic_package_version_file(KyKernelConfigVersion.cmake COMPATIBILITY SameMajorVersion)
install(FILES ${PROJECT_BINARY_DIR}/KyKernelConfigVersion.cmake DESTINATION ${package})
install(
  DIRECTORY inc exgeo kt-api kybase kyge platform
  DESTINATION ${CMAKE_INSTALL_INCLUDEDIR}/kykernel
  FILES_MATCHING
  PATTERN "*.h")
