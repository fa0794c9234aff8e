/*
 * Builds a web host from the command line and runs it until shutdown.
 */
namespace Duzu.Backend;

public static class Program
{
    public static void Main(string[] args) => WebApplication.CreateBuilder(args).Build().Run();
}
