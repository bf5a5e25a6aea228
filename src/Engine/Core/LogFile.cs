namespace Vantry.Engine;

/// <summary>A log file of at most 2 MB. The file before it is kept beside it.</summary>
internal sealed class LogFile : IDisposable
{
    private const long c_MaxBytes = 2 << 20;

    private readonly string m_Path;
    private StreamWriter? m_Writer;

    public LogFile(string path)
    {
        m_Path = path;
        Open();
    }

    public void Write(LogLevel level, string line)
    {
        try
        {
            m_Writer?.WriteLine($"{DateTime.Now:yyyy-MM-dd HH:mm:ss.fff} {level}: {line}");
        }
        catch (IOException)
        {
            // The disk is full. The writer keeps the rest of the line and tries again with the next one.
        }

        if (m_Writer?.BaseStream.Position > c_MaxBytes)
        {
            Open();
        }
    }

    public void Dispose()
    {
        try
        {
            m_Writer?.Dispose();
        }
        catch (IOException)
        {
            // The disk is full, so the last lines are lost.
        }

        m_Writer = null;
    }

    private void Open()
    {
        try
        {
            Dispose();
            Directory.CreateDirectory(Path.GetDirectoryName(m_Path)!);
            if (File.Exists(m_Path))
            {
                FileReplacer.Replace(m_Path, m_Path + ".1");
            }

            m_Writer = new StreamWriter(new FileStream(m_Path, FileMode.Create, FileAccess.Write, FileShare.Read)) { AutoFlush = true };
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Console.Error.WriteLine($"No log file: {error.Message}");
        }
    }
}
