using System.Collections.Concurrent;
using System.Net;
using System.Net.Sockets;

namespace Duzu;

/// <summary>Where a test's own back end listens.</summary>
public static class Ports
{
    private static readonly ConcurrentBag<FileStream> claims_ = [];

    /// <summary>Takes a free port. Until this process ends no other test gets it, nor tries it: a back end may begin anew there.</summary>
    public static int Take()
    {
        while (true)
        {
            // Higher ones the system gives to any program that calls another.
            var port = Random.Shared.Next(10_000, 32_768);
            // The client reads addresses by their text.
            if ($"{port}".Contains("80") || $"{port}".Contains("443")) continue;
            try
            {
                claims_.Add(new(Path.Combine(Path.GetTempPath(), $"duzu-port-{port}"), FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None, 1,
                    FileOptions.DeleteOnClose));
                using var probe = new TcpListener(IPAddress.Loopback, port);
                probe.Start();
                return port;
            }
            catch (Exception exception) when (exception is SocketException or IOException or UnauthorizedAccessException) { }
        }
    }
}
