namespace Duzu;

/// <summary>What features hear from the router: a <see cref="Hears{T}"/> in the rows of their <see cref="Feature"/>.</summary>
public static class RouterMessages
{
    private static Dictionary<(string Service, string Uri), Action<JSONNode>>? heard_;

    public static readonly bool OfFeatures = FeatureList.Join((feature, _) =>
    {
        foreach (var row in feature.Rows.OfType<IRouterRow>()) row.Join();
    });

    /// <typeparam name="T">A record with a <see cref="RouterMessageAttribute"/>, which both sides know.</typeparam>
    internal static bool Hear<T>(Action<T> take) where T : new()
    {
        var message = RouterMessageAttribute.Of(typeof(T));
        var heard = heard_ ??= [];
        var others = heard.GetValueOrDefault((message.Service, message.Uri));
        heard[(message.Service, message.Uri)] = others + (payload => Log.Guard(() => take(Records.Read<T>(payload))));
        return true;
    }

    internal static void Tell(string service, string uri, JSONNode payload) => heard_?.GetValueOrDefault((service, uri))?.Invoke(payload);
}

/// <summary>
/// A feature's row: gets everything that one service of the router says, and hears how the connection stands. For single messages there is
/// <see cref="Hears{T}"/>.
/// </summary>
public sealed record RouterLine(string Service, Action<JSONNode> Take)
{
    public Action? Joined { get; init; }
    /// <summary>Called when the player has signed in elsewhere.</summary>
    public Action? Rejected { get; init; }
}
