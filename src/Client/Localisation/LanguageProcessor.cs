using System.Collections.Concurrent;

namespace Duzu;

/// <summary>
/// Reads the files of texts on other threads. Each task has its slot: one for the default language, one for whichever language
/// was chosen last, one for the sub-tokens. What is asked for later takes the slot, and the task before it is dropped if it hasn't begun.
/// </summary>
public sealed class LanguageProcessor(ConcurrentDictionary<Languages, SubTokens> allSubTokens, ConcurrentDictionary<Languages, Dictionary<string, string>> allTextTables)
{
    private sealed class Slot
    {
        public Task? Task;
        public CancellationTokenSource Source = new();
    }

    private readonly Slot parseDefaultLangThread = new(), parseSelectedLangThread = new(), parseSubTokenThread = new();

    private IEnumerable<Task> taskPool => new[] { parseDefaultLangThread, parseSelectedLangThread, parseSubTokenThread }.Select(s => s.Task).OfType<Task>();

    public bool isExecutionCompleted() => taskPool.All(t => t.IsCompleted);

    public void StartLangFileProcessingThread(string path, Languages lang, Languages defaultLanguage) =>
        Start(lang == defaultLanguage && parseDefaultLangThread.Task == null ? parseDefaultLangThread : parseSelectedLangThread,
            () => allTextTables[lang] = TokenTable.Parse(Resources.ReadText(path, ".txt"), path));

    public void StartSubTokenProcessingThread(string path) => Start(parseSubTokenThread, () =>
    {
        foreach (var (lang, texts) in TokenTable.ParseSubTokens(Resources.ReadText(path, ".txt"), path)) allSubTokens[lang] = texts;
    });

    private static void Start(Slot slot, Action parse)
    {
        slot.Source.Cancel();
        slot.Source.Dispose();
        slot.Source = new();
        slot.Task = Task.Run(parse, slot.Source.Token);
    }

    public void WaitForProcessing()
    {
        foreach (var task in taskPool.ToArray()) Await(task);
    }

    public void WaitForSelectedLangThread() => Await(parseSelectedLangThread.Task);

    private static void Await(Task? task)
    {
        try { task?.Wait(); }
        catch (AggregateException exception) { TWLogger.LogException(exception.InnerException!); }
    }
}
