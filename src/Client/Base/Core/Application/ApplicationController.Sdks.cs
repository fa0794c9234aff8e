namespace Duzu;

/// <summary>SDKs of other makers, which are started once in a process, in this order.</summary>
public enum APP_ACTIVITY { ADS_INIT = 1, SOCIAL_NETWORK_INIT = 2 }

public sealed partial class ApplicationController
{
    private readonly HashSet<APP_ACTIVITY> sdkInitialized = [];

    /// <summary>How each SDK starts. A feature that has one adds it.</summary>
    public static SortedList<APP_ACTIVITY, Action> Sdks { get; } = [];

    /// <summary>Starts the SDKs that haven't started yet. The first launch after installation puts that off until the lobby is there.</summary>
    public void InitRemainingSDKsWhichWereNotLoadedInApplicationController()
    {
        foreach (var activity in Sdks.Keys) InitSdk(activity);
    }

    private void InitSdk(APP_ACTIVITY activity)
    {
        if (Sdks.TryGetValue(activity, out var start) && sdkInitialized.Add(activity)) Log.Guard(start);
    }
}
