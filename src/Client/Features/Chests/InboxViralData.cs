namespace Duzu;

/// <summary>A request for the lucky chest as it lies in the inbox: sender, id, time, value and sender between bars.</summary>
public sealed class InboxViralData
{
    private const string PlayerPrefix = "pid_";

    /// <summary>The sender's player id or, without it, their id on the social network.</summary>
    public string Pid = "", Snuid = "";
    public string Vid = "", Time = "", Value = "", Sender = "";

    public InboxViralData(string text)
    {
        var parts = text.Split('|');
        if (parts[0].StartsWith(PlayerPrefix, StringComparison.Ordinal)) Pid = parts[0][PlayerPrefix.Length..];
        else Snuid = parts[0];
        string Part(int i) => i < parts.Length ? parts[i] : "";
        (Vid, Time, Value, Sender) = (Part(1), Part(2), Part(3), Part(4));
    }
}
