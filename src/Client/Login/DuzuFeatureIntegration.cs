namespace Duzu;

/// <summary>A feature that sees every login without the login knowing it.</summary>
public interface IDuzuFeature
{
    /// <summary>Adds its fields to the request for the extended data.</summary>
    void AddExtendedLoginParams(Dictionary<string, string> req);
    void OnLogin(UserGetResponse loginData);
    void OnExtendedLogin(UserGetExtendedResponse response);
}

/// <summary>The features' order among each other.</summary>
public enum HookedFeature
{
    FriendRequestService, SnConnectIncentiveController, ZederuController, BetSelectionUIController, GameExitSurveyController, PayerGratificationController, UXCamStatBridge,
}

/// <summary>
/// Tells features about logins. A feature joins in its own folder, below its controller:
/// <code>private static readonly bool friends_ = Knows(HookedFeature.FriendRequestService, () => FriendRequestService.Instance);</code>
/// </summary>
public sealed partial class DuzuFeatureIntegration : WeakSingleTon<DuzuFeatureIntegration>
{
    private static SortedList<HookedFeature, Func<IDuzuFeature>>? known_;

    private readonly List<IDuzuFeature> features = [];

    internal static bool Knows(HookedFeature feature, Func<IDuzuFeature> instance) => (known_ ??= []).TryAdd(feature, instance);

    /// <summary>Each time the loading scene starts.</summary>
    public void Init()
    {
        features.Clear();
        foreach (var feature in known_?.Values ?? []) features.Add(feature());
    }

    public void AddExtendedLoginParams(Dictionary<string, string> req) => Tell(feature => feature.AddExtendedLoginParams(req));
    public void OnLogin(UserGetResponse loginData) => Tell(feature => feature.OnLogin(loginData));
    public void OnExtendedLogin(UserGetExtendedResponse response) => Tell(feature => feature.OnExtendedLogin(response));

    /// <summary>A feature that fails costs the others nothing.</summary>
    private void Tell(Action<IDuzuFeature> call)
    {
        foreach (var feature in features.ToArray()) Log.Guard(() => call(feature));
    }
}
