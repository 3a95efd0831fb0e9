/*
 * Runs when Python imports _core: set-up and error translation first, then the bindings, all into
 * one module object. The order matters, since pybind11 must know a base class before its
 * subclasses, and a type before a default argument uses it.
 */
#include "bind.h"
#include "python/border/errors.h"
#include "python/border/host.h"
#include "python/border/scripts.h"

PYBIND11_MODULE(_core, module)
{
    using namespace tarvik::python;

    module.doc() = "The compiled half of tarvik. Scripts import its names from the package.";
    watch_interpreter();
    install_host();
    translate_errors(module);
    translate_script_errors();
    bind_base(module);
    bind_constants(module);
    bind_config(module);
    bind_text(module);
    bind_geometry(module);
    bind_image(module);
    bind_logging(module);
    bind_metrics(module);
    bind_steps(module);
    bind_run(module);
    bind_report(module);
    bind_http(module);
    bind_cloud(module);
    bind_search(module);
    bind_device(module);
    bind_runner(module);
    bind_lookup(module);
    bind_robot_results(module);
    bind_robot(module);
    document(module);
}
