using System.Globalization;
using System.Text.RegularExpressions;

namespace Duzu.Backend.Api;

/// <summary>A form request, and the player behind it.</summary>
public sealed partial class ApiCall(HttpContext context, IFormCollection form, PlayerStore players)
{
    private string? pid_;

    public string this[string field] => form[field].ToString();
    /// <summary>A part of the request's path, by its name in the route, such as "event".</summary>
    public string Route(string name) => context.Request.RouteValues[name] as string ?? "";
    public int Int(string field) => int.TryParse(this[field], CultureInfo.InvariantCulture, out var value) ? value : 0;

    /// <summary>The request's id, which stays the same when the client repeats the request; empty when the client sends none.</summary>
    public string RequestId => context.Request.Headers[Duzu.RequestId.Header].ToString();

    /// <summary>The record that the client has sent. In a form everything but text is JSON.</summary>
    public T Read<T>() where T : new() => Records.ReadForm<T>(field => form.TryGetValue(field, out var value) ? value.ToString()
        : Seen[field] is { Exists: true } seen ? seen.Text
        : null);

    private JSONNode? seen_;
    private JSONNode Seen => seen_ ??= JSONNode.ParseOrNone(context.Request.Headers[Duzu.RequestId.SeenHeader].ToString());

    /// <summary>
    /// Refuses the call, before anything is taken or given, when the player saw something else than there is now. Clients that don't say what their player saw
    /// are served.
    /// </summary>
    /// <param name="seen">A field of the request that is marked <see cref="SeenAttribute"/>.</param>
    /// <param name="now">What the field should hold.</param>
    /// <param name="reason">A text that says what has changed.</param>
    public void MustHaveSeen<T>(T seen, T now, string reason = SeenAttribute.Changed)
    {
        // Only our own client names its questions: it has to say what the player saw, too.
        HasCompared |= seen != null || RequestId.Length == 0;
        if (seen != null && !seen.Equals(now)) throw new ApiException(ReturnCode.Error, reason);
    }

    internal bool HasCompared { get; private set; }

    /// <summary>The region in the locale that a device reports, such as "en-IN". One that knows none says "en_NA".</summary>
    public string Region => Locale().Match(this["device_stats"]).Groups[1].Value;
    [GeneratedRegex(@"locale\|(?!en_NA\b)\w+[-_]([A-Z]{2})\b")]
    private static partial Regex Locale();

    /// <summary>Host and port of this back end, as the client has reached it.</summary>
    public string Host => context.Request.Host.Value!;
    /// <summary>The address of this back end's game tables.</summary>
    public string GameAddress => $"ws://{Host}/game";

    private string Claimed => context.Request.RouteValues["pid"] as string ?? this["pid"];

    /// <summary>Whether the id and token of the form are a player's.</summary>
    internal bool IsSignedIn
    {
        get
        {
            if (pid_ == null && Claimed is { Length: > 0 } claimed && players.Knows(claimed, this["access_token"])) pid_ = claimed;
            return pid_ != null;
        }
    }

    /// <summary>The player who asks; anyone else is refused.</summary>
    public string Pid => IsSignedIn ? pid_!
        : throw new ApiException(ReturnCode.Error, players.Find(Claimed) == null ? Refusals.UnknownPlayer : Refusals.SignedOut);
    /// <summary>The player who asks, as they are at this moment.</summary>
    public Player Player => players.Find(Pid) ?? throw new ApiException(ReturnCode.Error, Refusals.UnknownPlayer);

    /// <summary>What the player is given by this call; the answer brings it.</summary>
    internal JSONNode Granted { get; } = JSONNode.Object();

    /// <summary>Makes a player who has just been created the one who asks.</summary>
    internal void SignIn(string pid) => pid_ = pid;
}
