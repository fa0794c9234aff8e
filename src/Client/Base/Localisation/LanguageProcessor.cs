namespace Duzu;

/// <summary>Reads the texts on another thread, while the window opens.</summary>
public sealed class LanguageProcessor
{
    private readonly Task<TokenTable> reading_ = Task.Run(TokenTable.Read);

    /// <summary>All texts; whoever asks before they are read waits for them.</summary>
    public TokenTable Texts => reading_.Result;

    public bool isExecutionCompleted() => reading_.IsCompleted;
    public void WaitForProcessing() => reading_.Wait();
}
