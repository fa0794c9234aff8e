namespace Duzu;

/// <summary>A subscription that brings cash every day: on offer, or running with the terms it was bought at.</summary>
public sealed class GemsDropViewData
{
    public string pkgId = "";
    public double price;
    /// <summary>Of one period.</summary>
    public int days;
    /// <summary>Cash at the beginning of each period, and on each of its days.</summary>
    public long atOnce, daily;
    /// <summary>Milliseconds of the period that are left; 0 for one that doesn't run.</summary>
    public long timeLeft;
    /// <summary>A new period follows by itself.</summary>
    public bool renews;
}

public sealed class GemsDropLoginData
{
    public List<GemsDropViewData> configs = [];
    /// <summary>Milliseconds until there is more cash to be had, or something ends; 0 for never.</summary>
    public long nextIn;
}

/// <summary>Lets a subscription go on or end with its period.</summary>
public sealed class RenewSubscription
{
    public string pkgId = "";
    public bool renews;
}
