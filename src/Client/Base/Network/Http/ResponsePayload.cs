using Vantor.ExposedInterface;

namespace Duzu;

/// <summary>The outcome of a call to the server. Ask <see cref="Success"/>: a failure can have the code 0.</summary>
public sealed partial class ResponsePayload<T> : IResponsePayload<T> where T : class
{
    public bool Success;
    /// <summary>One of the codes of <see cref="NetworkController"/>.</summary>
    public int ErrorCode;
    public string ErrorMsg = "";
    /// <summary>Why the server refused, in its own words.</summary>
    public string ErrorMessage = "";
    /// <summary>Why the server refused, as players read it: one of our texts, which the server may name.</summary>
    public string Reason => NetworkController.ReasonOf(ErrorCode, ErrorMessage);
    /// <summary>Whether the server doesn't know the player. Some servers say so without an envelope.</summary>
    public bool IsPlayerUnknown => $"{ErrorMessage} {ErrorMsg}".Contains(Refusals.UnknownPlayer, StringComparison.OrdinalIgnoreCase);
    /// <summary>What the player owned at the time of the answer. The player's purse has taken it over already.</summary>
    public PurseBalances? Purse;
    public T? Payload;
    /// <summary>Whether the server's own answer hasn't come: there is none, or only that of something on the way, such as a gateway's page.</summary>
    internal bool IsLost;
    /// <summary>Whether the answer has none of the fields that were asked for: the server may have done nothing.</summary>
    internal bool IsEmpty;
    /// <summary>What the call has given the player. The game counts it as owned already, but hasn't shown it.</summary>
    internal IGrant? Grant;
    /// <summary>The place where the player was as they asked: see <see cref="Whereabouts"/>.</summary>
    internal string? AskedAt;
    /// <summary>The request, until the callback returns.</summary>
    public WebRequest? RawRequestObj;
    public float requestTimeInMs;

    /// <summary>The HTTP status; -1 without a request.</summary>
    public long ResponseCode => RawRequestObj?.Status ?? -1;

    bool IResponsePayload<T>.Success => Success;
    int IResponsePayload<T>.ErrorCode => ErrorCode;
    string IResponsePayload<T>.ErrorMsg => ErrorMsg;
    T? IResponsePayload<T>.Payload => Payload;
}

/// <summary>What a call has given the player.</summary>
internal interface IGrant
{
    Money Money { get; }
    /// <summary>Counts what was given as the player's own. Nothing is shown.</summary>
    void Apply();
}

/// <summary>Makes one grant of all that an answer says was given.</summary>
internal sealed record GrantReader(Func<IReadOnlyList<JSONNode>, IGrant> Read);

/// <summary>Says where the player is: what comes late belongs to the place where it was asked for.</summary>
internal sealed record Whereabouts(Func<string?> Read);

/// <summary>The envelope of every answer of the server.</summary>
public sealed class GenericResponse
{
    public int returnCode;
    /// <summary>The payload as JSON text.</summary>
    public string payload = "";
    public string h = "";
    public string errorMsg = "";
    /// <summary>What the player owns, told to those who are signed in.</summary>
    public PurseBalances? purse;
}

/// <summary>The payload of calls whose answer says nothing.</summary>
public sealed class EmptyResponse;

/// <summary>A payload that takes long to read.</summary>
public interface IBackgroundDeserializable
{
    /// <summary>Reads the payload on a worker thread: must touch nothing that others see.</summary>
    void DeserializeOnBackgroundThread(JSONNode node);
    void ApplyMainThreadSideEffects();
}
