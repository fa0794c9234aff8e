namespace Duzu;

public static partial class ExperimentNames
{
    public const string VOICE_CHAT = "duzu_voice_chat";
}
