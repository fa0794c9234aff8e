namespace Duzu;

/// <summary>Names a question that may be put again: who has answered it already gives the same answer.</summary>
public static class RequestId
{
    public const string Header = "Request-Id";

    /// <summary>A form to send, with the id where it belongs.</summary>
    public static HttpRequestMessage Post(string url, string id, IEnumerable<KeyValuePair<string, string>> form)
    {
        var request = new HttpRequestMessage(HttpMethod.Post, url) { Content = new FormUrlEncodedContent(form) };
        if (id.Length > 0) request.Headers.Add(Header, id);
        return request;
    }
}

/// <summary>A field that is another one whenever the same is asked. A question that is put again keeps the first.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class OfMomentAttribute : Attribute;

/// <summary>What players set one way and then another. One waits for the answer to the other: put again, the first would come after the last.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class ChoiceAttribute : Attribute;
