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
    /// <summary>What players read of it: one of our texts, which the server may name.</summary>
    public string Reason => NetworkController.ReasonOf(ErrorCode, ErrorMessage);
    /// <summary>The server knows no such player. Some say it without an envelope.</summary>
    public bool IsPlayerUnknown => $"{ErrorMessage} {ErrorMsg}".Contains(Refusals.UnknownPlayer, StringComparison.OrdinalIgnoreCase);
    /// <summary>What the player owned at the time of the answer; the purse has been told.</summary>
    public PurseBalances? Purse;
    public T? Payload;
    /// <summary>The server's answer hasn't come: none has, or that of something on the way, such as a gateway's page.</summary>
    internal bool IsLost;
    /// <summary>An answer that says nothing of what was asked.</summary>
    internal bool IsEmpty;
    /// <summary>What the call has given the player; the game knows of it.</summary>
    internal IGrant? Grant;
    /// <summary>Valid until the callback returns.</summary>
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
    /// <summary>The game learns that the player has it. Nothing is shown.</summary>
    void Apply();
}

/// <summary>Makes one grant of all that an answer says was given.</summary>
internal sealed record GrantReader(Func<IReadOnlyList<JSONNode>, IGrant> Read);

/// <summary>What every answer of the server comes in.</summary>
public sealed class GenericResponse
{
    public int returnCode;
    /// <summary>The payload as JSON text.</summary>
    public string payload = "";
    public string h = "";
    public string errorMsg = "";
    /// <summary>Told to signed-in players.</summary>
    public PurseBalances? purse;
}

/// <summary>The payload of calls whose answer says nothing.</summary>
public sealed class EmptyResponse;

/// <summary>A payload that takes long to read.</summary>
public interface IBackgroundDeserializable
{
    /// <summary>On a worker thread: must touch nothing that others see.</summary>
    void DeserializeOnBackgroundThread(JSONNode node);
    void ApplyMainThreadSideEffects();
}
