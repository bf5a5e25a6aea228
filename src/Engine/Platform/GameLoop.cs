namespace Vantry.Engine;

/// <summary>Runs the program frame by frame. The window, tests and tools all use it.</summary>
/// <param name="start">Registers the program's components. Called again after a restart.</param>
public sealed class GameLoop(Action start)
{
    private bool m_IsRunning;

    /// <summary>Runs one frame. Returns false if the program has asked to end.</summary>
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
            Framework.ShutDownComponents();
            Roots.Clear();
        }
    }
}
