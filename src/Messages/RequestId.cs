namespace Duzu;

/// <summary>Names a question that may be put again: who has answered it already gives the same answer.</summary>
public static class RequestId
{
    public const string Header = "Request-Id";
    /// <summary>The header with the fields that are marked <see cref="SeenAttribute"/>, as JSON.</summary>
    public const string SeenHeader = "Seen";

    /// <summary>A form to send, with the id where it belongs.</summary>
    public static HttpRequestMessage Post(string url, string id, IEnumerable<KeyValuePair<string, string>> form, string seen = "")
    {
        var request = new HttpRequestMessage(HttpMethod.Post, url) { Content = new FormUrlEncodedContent(form) };
        if (id.Length > 0) request.Headers.Add(Header, id);
        if (seen.Length > 0) request.Headers.Add(SeenHeader, seen);
        return request;
    }
}

/// <summary>
/// Marks what stood on the screen as the player asked: the price, or how many they had. Who saw how things were before pays nothing. Pressed again where
/// nothing was heard it's the same wish, whatever stands there by now. Only our own back end hears of it: it travels beside the form.
/// </summary>
[AttributeUsage(AttributeTargets.Field)]
public class SeenAttribute : Attribute
{
    /// <summary>The token of the text that they read then.</summary>
    public const string Changed = "PRICE_CHANGED";
}

/// <summary>
/// Marks a <see cref="SeenAttribute"/> that says which thing it is, such as a medal's star or a chest's number: who asks for another one wishes something else.
/// </summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class WhichOneAttribute : SeenAttribute;

/// <summary>Marks a field that differs whenever something is asked. A question that is put again keeps the first.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class OfMomentAttribute : Attribute;

/// <summary>Marks what players set one way and then another. One waits for the answer to the other: put again, the first would come after the last.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class ChoiceAttribute : Attribute;
