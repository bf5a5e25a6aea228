/*
 * Takes the count and total size left in the state machine by an earlier phase, and starts the
 * download. Each report on a file updates a table of bytes per file, from which the progress is
 * summed up anew. The end of the download leads on to the preload, or back to the version check if
 * something is missing.
 */
namespace Vantry.Game;

/// <summary>Downloads the missing files, and shows the progress.</summary>
public sealed class ProcedureUpdateResources : ProcedureBase
{
    internal const string UpdateResourceCount = "UpdateResourceCount";
    internal const string UpdateResourceTotalCompressedLength = "UpdateResourceTotalCompressedLength";

    /// <summary>
    /// Starts at KB, because smaller lengths are returned as bytes. EB is enough for the largest
    /// long, which is just below 8 EB.
    /// </summary>
    private static readonly string[] s_Units = ["KB", "MB", "GB", "TB", "PB", "EB"];

    /// <summary>
    /// Bytes so far by file name. Reports replace the value instead of adding to it, so a file
    /// counts once.
    /// </summary>
    private readonly Dictionary<string, long> m_UpdateLengthData = [];
    private int m_UpdateCount;
    private int m_UpdateSuccessCount;
    private long m_UpdateTotalCompressedLength;

    public override bool UseNativeDialog => true;

    public static string GetByteLengthString(long byteLength)
    {
        if (byteLength < 1024)
        {
            return $"{byteLength} Bytes";
        }

        int unit = 0;
        float value = byteLength / 1024f;
        // Whole numbers choose the unit, while value keeps the fraction. For 5242880 bytes, value
        // and rest are 5120; one pass makes them 5, which gives "5.00 MB". With 1048575 bytes rest
        // is 1023, so the unit stays KB and rounding shows "1024.00 KB".
        for (long rest = byteLength >> 10; rest >= 1024; rest >>= 10)
        {
            value /= 1024;
            unit++;
        }

        return string.Create(CultureInfo.InvariantCulture, $"{value:F2} {s_Units[unit]}");
    }

    protected override void OnEnter(Fsm<ProcedureComponent> procedureOwner)
    {
        base.OnEnter(procedureOwner);
        procedureOwner.TakeData(UpdateResourceCount, out m_UpdateCount);
        procedureOwner.TakeData(UpdateResourceTotalCompressedLength, out m_UpdateTotalCompressedLength);
        // Counts of an earlier attempt must not go into this one.
        m_UpdateSuccessCount = 0;
        m_UpdateLengthData.Clear();
        EntranceForm.ActiveSelf = true;
        Log.Info("Start update resources...");
        GameEntry.Resource.UpdateResources(OnProgress, OnComplete);
    }

    private void OnProgress(ResourceProgress file)
    {
        switch (file.Step)
        {
            case ResourceStep.Start:
                m_UpdateLengthData[file.Name] = 0;
                break;
            case ResourceStep.Changed:
                m_UpdateLengthData[file.Name] = file.Length;
                break;
            case ResourceStep.Success:
                Log.Info($"Update resource '{file.Name}' success.");
                m_UpdateLengthData[file.Name] = file.Length;
                m_UpdateSuccessCount++;
                break;
            // The last attempt has failed. This is only logged, since OnComplete decides how to go
            // on. The case must stand before the general one, which would catch it otherwise.
            case ResourceStep.Failure when file.RetryCount >= ResourceComponent.TotalRetryCount:
                Log.Error(Describe(file));
                return;
            case ResourceStep.Failure:
                Log.Info(Describe(file));
                // The next attempt starts over, so the bytes of this one no longer count and the
                // progress may go back.
                m_UpdateLengthData.Remove(file.Name);
                break;
        }

        RefreshProgress();
    }

    private static string Describe(ResourceProgress file) =>
        $"Update resource '{file.Name}' failure from '{file.Uri}' with error message '{file.Error}', retry count '{file.RetryCount}'.";

    private void OnComplete(bool isWhole)
    {
        if (isWhole)
        {
            Log.Info("Update resources complete with no errors.");
            ChangeProcedure<ProcedurePreload>();
            return;
        }

        Log.Error("Update resources complete with errors.");
        RetryFrom(typeof(ProcedureCheckVersion));
    }

    private void RefreshProgress()
    {
        long downloaded = m_UpdateLengthData.Values.Sum();
        string bytes = $"{GetByteLengthString(downloaded)}/{GetByteLengthString(m_UpdateTotalCompressedLength)}";
        string speed = $"{GetByteLengthString((long)GameEntry.Resource.CurrentSpeed)}/s";
        // Without the cast, the division of whole numbers would give 0 until the end; 30 of 120
        // bytes give 0.25.
        float progress = downloaded / (float)m_UpdateTotalCompressedLength;
        EntranceForm.SetProgress(progress, $"{m_UpdateSuccessCount}/{m_UpdateCount}   {bytes}   {speed}");
    }
}
