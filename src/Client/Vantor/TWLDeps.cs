using Vantor;

namespace Duzu;

/// <summary>Starts the live-ops library and tells it who plays.</summary>
public static partial class TWLDeps
{
    private static SortedList<string, Action<VantorController>>? features_;

    public static bool Inited { get; private set; }

    static TWLDeps() => PlayerSession.Ended += SessionReset;

    /// <summary>
    /// A feature of the library joins, by its address, in a part of this class in its own folder:
    /// <code>private static readonly bool album_ = Knows("MAC", library => library.RegisterRewards("MAC", ReadPack));</code>
    /// </summary>
    public static bool Knows(string featureUri, Action<VantorController> start) => (features_ ??= []).TryAdd(featureUri, start);

    public static void AppInit()
    {
        VantorController.Instance.Init(new TKVantorBridge());
        TWLogger.Log("TWLDeps: AppInit Init");
        Inited = true;
    }

    /// <summary>Does nothing while nobody is signed in.</summary>
    public static void InitSession()
    {
        if (UserController.GetCurrentUser() is { } user)
            VantorController.Instance.InitializeSession(new(user.Pid, DuzuCache.Duid, user.AccessToken, DuzuCache.ClientVersion, user.Name, DuzuCache.Snuid));
    }

    public static void InitRouterFeatures()
    {
        foreach (var (feature, start) in features_ ?? [])
        {
            Log.Guard(() => start(VantorController.Instance));
            TWLogger.Log($"TWLDeps: {feature} Init");
        }
    }

    private static void SessionReset()
    {
        VantorController.ResetInstance();
        Inited = false;
    }
}

public static partial class LoginSteps
{
    public static readonly bool LiveOps = Settled.Add(_ => TWLDeps.InitSession());
}
