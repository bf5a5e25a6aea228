namespace Vantry.Engine;

/// <summary>Turns the program frame by frame: the same for the window, for tests and for tools.</summary>
/// <param name="start">Registers the program's components; called again after a restart.</param>
public sealed class GameLoop(Action start)
{
    private bool m_IsRunning;

    /// <summary>False once the program has asked to end.</summary>
    public bool Step(float realSeconds)
    {
        if (!m_IsRunning)
        {
            m_IsRunning = true;
            start();
            Framework.Start();
        }
        Input.NextFrame();
        Framework.Update(realSeconds);
        if (Framework.PendingShutdown == ShutdownType.None)
        {
            return true;
        }
        bool isOver = Framework.PendingShutdown == ShutdownType.Quit;
        End();
        return !isOver;
    }

    public void End()
    {
        if (m_IsRunning)
        {
            m_IsRunning = false;
            Framework.Clear();
            Roots.Clear();
        }
    }
}
