namespace Duzu;

/// <summary>The process: its start, its trips to the background, and the reload that starts the session afresh.</summary>
public sealed partial class ApplicationController : AbstractController<ApplicationController>
{
    private bool isAppInForground_ = true;

    public bool IsAppInForeground() => isAppInForground_;
}
