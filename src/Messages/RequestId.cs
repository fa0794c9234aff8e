namespace Duzu;

/// <summary>The id of a call that may be repeated. The back end answers a repeated call as it has answered it before.</summary>
public static class RequestId
{
    public const string Header = "Request-Id";
    /// <summary>The header with the fields that are marked <see cref="SeenAttribute"/>, as JSON.</summary>
    public const string SeenHeader = "Seen";

    /// <summary>A request that sends a form, with the call's id and what the player saw as headers.</summary>
    public static HttpRequestMessage Post(string url, string id, IEnumerable<KeyValuePair<string, string>> form, string seen = "")
    {
        var request = new HttpRequestMessage(HttpMethod.Post, url) { Content = new FormUrlEncodedContent(form) };
        if (id.Length > 0) request.Headers.Add(Header, id);
        if (seen.Length > 0) request.Headers.Add(SeenHeader, seen);
        return request;
    }
}

/// <summary>
/// Marks what the player saw when they asked: the price, or how many they had. When that has changed, the call fails and takes nothing. A press after
/// a lost answer is the same wish, whatever these fields say by now. Only our own back end gets them: they travel in a header.
/// </summary>
[AttributeUsage(AttributeTargets.Field)]
public class SeenAttribute : Attribute
{
    /// <summary>The token of the text that tells the player that a price has changed.</summary>
    public const string Changed = "PRICE_CHANGED";
}

/// <summary>
/// Marks a field that says which thing is meant, such as a medal's star or a chest's number. Unlike any other <see cref="SeenAttribute"/>, another
/// value makes another wish.
/// </summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class WhichOneAttribute : SeenAttribute;

/// <summary>Marks a field that has a new value at each press, such as the time. A repeated call keeps the first value.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class OfMomentAttribute : Attribute;

/// <summary>
/// Marks requests for settings that players switch back and forth. Each request waits for the answer to the one before it, which could otherwise be
/// repeated later and undo the newer choice.
/// </summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class ChoiceAttribute : Attribute;
