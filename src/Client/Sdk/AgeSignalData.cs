namespace Duzu;

/// <summary>Whether the server wants the player's age confirmed.</summary>
public sealed class AgeSignalData
{
    public bool eligibleForAgeSignal { get; set; }
    public string verificationStateOverride { get; set; } = "";
}
