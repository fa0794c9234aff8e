using System.Net;
using System.Net.Sockets;
using System.Runtime.CompilerServices;

namespace Engine;

/// <summary>
/// The system's proxy, which is passed over for addresses on this machine and in its own network: a proxy wouldn't find them. All HTTP and all
/// WebSockets of the program ask this class.
/// </summary>
public sealed class OwnNetwork(IWebProxy system) : IWebProxy
{
#pragma warning disable CA2255 // It must be set before the first connection, whoever opens that.
    [ModuleInitializer]
    internal static void Use() => HttpClient.DefaultProxy = new OwnNetwork(HttpClient.DefaultProxy);
#pragma warning restore CA2255

    public ICredentials? Credentials { get => system.Credentials; set => system.Credentials = value; }
    public Uri? GetProxy(Uri destination) => Has(destination) ? null : system.GetProxy(destination);
    public bool IsBypassed(Uri host) => Has(host) || system.IsBypassed(host);

    private static bool Has(Uri address)
    {
        if (address.IsLoopback) return true;
        var host = address.IdnHost;
        if (!IPAddress.TryParse(host, out var ip)) return !host.Contains('.') || host.EndsWith(".local", StringComparison.OrdinalIgnoreCase);
        if (ip.IsIPv4MappedToIPv6) ip = ip.MapToIPv4();
        if (ip.AddressFamily == AddressFamily.InterNetworkV6) return ip.IsIPv6LinkLocal || ip.IsIPv6UniqueLocal || IPAddress.IsLoopback(ip);
        return ip.GetAddressBytes() is [10, ..] or [172, >= 16 and < 32, ..] or [192, 168, ..] or [169, 254, ..] or [127, ..];
    }
}
