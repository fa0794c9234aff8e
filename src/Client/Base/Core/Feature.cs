using System.Reflection;
using System.Runtime.CompilerServices;

namespace Duzu;

/// <summary>
/// The base of a feature: one class in the feature's own folder. It needn't be registered anywhere: a new one touches nothing that others edit. What one
/// feature throws is logged, and costs only that feature.
/// </summary>
public abstract partial class Feature
{
    /// <summary>
    /// What the feature adds to the places of other features, as data: a <see cref="LobbyEntry"/>, an <see cref="InboxFeatureEntry"/>, an
    /// <see cref="InGameEvent"/>, a <see cref="Told{T}"/>, a <see cref="Hears{T}"/> and the like.
    /// </summary>
    public virtual IEnumerable<object> Rows => [];

    /// <summary>Adds to what the device says when the player signs in: mostly which version of a document it has.</summary>
    public virtual void AddLoginParams(Dictionary<string, string> form) { }
    /// <summary>Gets every record of the player: first the one that this device remembers, then the server's.</summary>
    public virtual void OnLogin(UserGetResponse answer) { }
    /// <summary>Called once in a login, after all features have got the player's record from the server.</summary>
    public virtual void OnSettled(UserGetResponse answer) { }
    /// <summary>Called once the lobby is there, or soon after it should be: the time to ask the server for what only this feature needs.</summary>
    public virtual void AfterLogin(UserController user) { }
    /// <summary>Called when something has changed that is shown of the player.</summary>
    public virtual void OnPlayerChanged() { }
    /// <summary>Called when a part of the way to the lobby is done: from 0 to 1.</summary>
    public virtual void OnLoading(float part) { }
    /// <summary>Called when the window is minimised, and when it's back.</summary>
    public virtual void OnPaused(bool paused) { }
    /// <summary>Called when the game was left for so long that it begins anew.</summary>
    public virtual void OnOutOfDate() { }
    /// <summary>The order in which features take a login's answer: the smaller comes first, where others rely on it.</summary>
    public virtual int LoginOrder => 0;
    /// <summary>Adds to the request for a receipt, which follows games and purchases.</summary>
    public virtual void AddReceiptParams(Dictionary<string, string> form) { }
    public virtual void AddExtendedParams(Dictionary<string, string> form) { }
    /// <summary>Gets the data that nobody waits for, some seconds after the login.</summary>
    public virtual void OnExtendedLogin(UserGetExtendedResponse answer) { }
    /// <summary>Gets the receipt: what the player owns after a game or a purchase.</summary>
    public virtual void OnReceipt(ReceiptGetResponse receipt) { }
    /// <summary>Told what a purchase has changed, before the player sees what they have bought.</summary>
    public virtual void OnPurchase(PurchaseResult result) { }
    /// <summary>Told of a purchase after the player has seen what was in it: now they can see what it means for events.</summary>
    public virtual void OnPurchaseSeen(PurchaseResult result) { }
    /// <summary>Told that the rewards of events have changed while the game was open.</summary>
    public virtual void OnRefreshedRewards(RefreshRewardsResponse answer) { }
    /// <summary>Gets every answer of the server, after whoever asked for it has taken it.</summary>
    public virtual void OnAnswer(JSONNode answer) { }
    /// <summary>
    /// Gets the player's progress in tasks, when something they have done counts for them. Whoever asked the server has taken its answer by then.
    /// </summary>
    public virtual void OnTaskProgress(TaskProgress progress) { }
}

/// <summary>
/// A feature's row: gets what the server says of the feature under a key of its own, at each login and, where a receipt has it, after games and purchases.
/// </summary>
public sealed record Told<T>(string Key, Action<T> Take) : ILoginRow where T : new()
{
    /// <summary>A field that the feature's data must have in receipts, and that mustn't be empty: otherwise the receipt changes nothing.</summary>
    public string Needs { get; init; } = "";

    void ILoginRow.Join(string feature) => LoginSteps.Told(Key, Take, Needs, feature);
}

/// <summary>A feature's row: gets each message of the router that is a <typeparamref name="T"/>; the record names its service.</summary>
public sealed record Hears<T>(Action<T> Take) : IRouterRow where T : new()
{
    void IRouterRow.Join() => RouterMessages.Hear(Take);
}

/// <summary>
/// A feature's row: gets each message of the table that is a <typeparamref name="T"/>, after the match has followed it. Of an outcome that this device has
/// predicted, it gets the server's message and not the prediction.
/// </summary>
public sealed record AtTable<T>(Action<T> Take) : ITableRow where T : InGamePacket
{
    void ITableRow.Hear(InGamePacket packet)
    {
        if (packet is T told) Take(told);
    }
}

/// <summary>
/// Marks a feature's class, and adds a view of the feature wherever another view says <c>parts of="Table"</c>. It's an attribute and no row, since views
/// are prepared beside the game, where no feature may be set up.
/// </summary>
[AttributeUsage(AttributeTargets.Class, AllowMultiple = true)]
public sealed class ViewPartAttribute(string of, string view) : Attribute
{
    public string Of => of;
    public string View => view;

    private static readonly Lazy<ILookup<string, string>> all_ = new(() => FeatureList.Types.SelectMany(type => type.GetCustomAttributes<ViewPartAttribute>())
        .ToLookup(part => part.Of, part => part.View));

#pragma warning disable CA2255 // Before the first view, whoever shows it.
    [ModuleInitializer]
#pragma warning restore CA2255
    internal static void Join() => Views.Parts = place => all_.Value[place];
}

/// <summary>A way through the lobby that newcomers are shown: as long as it runs, nothing else comes in between.</summary>
public sealed record LobbyGuide(Func<bool> IsRunning)
{
    public static bool Runs => FeatureList.Rows<LobbyGuide>().Any(guide => guide.IsRunning());
}

internal interface ITableRow { void Hear(InGamePacket packet); }
internal interface ILoginRow { void Join(string feature); }
internal interface IRouterRow { void Join(); }

public static class FeatureList
{
    internal static IEnumerable<Type> Types => typeof(Feature).Assembly.GetTypes()
        .Where(type => type.IsSubclassOf(typeof(Feature)) && !type.IsAbstract).OrderBy(type => type.Name, StringComparer.Ordinal);

    public static IReadOnlyList<Feature> All { get; } = [.. Types.Select(type => (Feature)Activator.CreateInstance(type)!)];

    public static void Tell(Action<Feature> news)
    {
        foreach (var feature in All) Log.Guard(() => news(feature));
    }

    /// <summary>Whether any feature says yes. After the first yes no other is asked; a feature that fails counts as a no.</summary>
    public static bool Any(Func<Feature, bool> question)
    {
        var answer = false;
        foreach (var feature in All)
        {
            Log.Guard(() => answer = question(feature));
            if (answer) break;
        }
        return answer;
    }

    /// <summary>
    /// Runs a question for one feature after another, and waits for each, as it may ask the player something. A feature that fails is passed over.
    /// </summary>
    public static async Task InTurn(Func<Feature, Task> question)
    {
        foreach (var feature in All)
        {
            try { await question(feature); }
            catch (Exception exception) { Log.Exception(exception); }
        }
    }

    public static IEnumerable<T> Rows<T>() => All.SelectMany(feature => feature.Rows).OfType<T>();

    /// <summary>Calls back for each feature, with its name, to add the feature's step to a list before the list is first used.</summary>
    internal static bool Join(Action<Feature, string> join)
    {
        foreach (var feature in All) join(feature, feature.GetType().Name);
        return true;
    }
}
