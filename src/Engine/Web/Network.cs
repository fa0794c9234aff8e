using System.Net.NetworkInformation;

namespace Engine;

public enum Reachability { NotReachable, ReachableViaCarrierDataNetwork, ReachableViaLocalAreaNetwork }

/// <summary>
/// Whether there is a network, and of which kind. A machine without one still reaches the servers on itself, so the loopback counts.
/// </summary>
public static class Network
{
    private static Reachability? real_;
    private static bool watches_;

    /// <summary>Pretends another state: for tests and debug tools.</summary>
    public static Reachability? Pretended
    {
        get;
        set
        {
            var before = Reachability;
            field = value;
            if (Reachability != before) Changed.Tell(Reachability);
        }
    }

    /// <summary>For developers: DUZU_DELAY=800 makes every answer take so many milliseconds longer, as on a slow line.</summary>
    public static TimeSpan Delay { get; set; } = TimeSpan.FromMilliseconds(int.TryParse(Environment.GetEnvironmentVariable("DUZU_DELAY"), out var delay)
        ? Math.Clamp(delay, 0, 10_000)
        : 0) / Clock.Pace;

    public static Reachability Reachability => Pretended ?? (real_ ??= Look());

    /// <summary>Told on the main thread when the network has come, gone, or become another kind.</summary>
    public static News<Reachability> Changed { get; } = new();

    private static Reachability Look()
    {
        if (!watches_)
        {
            watches_ = true;
            NetworkChange.NetworkAddressChanged += (_, _) => Stage.Current.Post(Refresh);
        }
        try
        {
            var up = NetworkInterface.GetAllNetworkInterfaces().Where(n => n.OperationalStatus is OperationalStatus.Up or OperationalStatus.Unknown).ToArray();
            if (up.Length == 0) return Reachability.NotReachable;
            var outside = up.Where(n => n.NetworkInterfaceType != NetworkInterfaceType.Loopback).ToArray();
            return outside.Length > 0 && outside.All(n => n.NetworkInterfaceType is NetworkInterfaceType.Wwanpp or NetworkInterfaceType.Wwanpp2)
                ? Reachability.ReachableViaCarrierDataNetwork : Reachability.ReachableViaLocalAreaNetwork;
        }
        catch (NetworkInformationException) { return Reachability.ReachableViaLocalAreaNetwork; }
    }

    private static void Refresh()
    {
        var before = Reachability;
        real_ = Look();
        if (Reachability != before) Changed.Tell(Reachability);
    }
}
