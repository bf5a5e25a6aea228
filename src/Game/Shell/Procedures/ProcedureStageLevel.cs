/*
 * Looks up the selected stage and loads its map while the camera is locked. The level is entered
 * only when the visible part of the map is loaded; then the clouds open, the main form appears and
 * the camera is freed after its zoom. The stage's row is kept from OnEnter to OnLeave, because the
 * callback takes the camera's values from it.
 */
namespace Vantry.Game;

/// <summary>The player is in a stage of a chapter.</summary>
public sealed class ProcedureStageLevel : ProcedureMap
{
    private const float c_MinCameraSize = 10;
    private const float c_MaxCameraSize = 20;

    private DRStageList? m_DRStageList;

    protected override void OnEnter(Fsm<ProcedureComponent> procedureOwner)
    {
        base.OnEnter(procedureOwner);
        LockCamera(true);
        int stage = StageChapterMgr.Instance.SelectedStageLevelId;
        m_DRStageList = GameEntry.ConfigTable.Tables.DTStageList.GetOrDefault(stage);
        if (m_DRStageList == null)
        {
            Log.Error($"There is no stage {stage}.");
            return;
        }

        StageMapMgr.Instance.LoadMap(m_DRStageList, OnLoadedVisualMap, static () => Log.Info($"地图加载完成 = {Time}"));
    }

    protected override void OnLeave(Fsm<ProcedureComponent> procedureOwner, bool isShutdown)
    {
        base.OnLeave(procedureOwner, isShutdown);
        m_DRStageList = null;
        if (!isShutdown)
        {
            // Comes after the base has left input, mover and camera. On a shutdown the map is left
            // alone, as the forms are.
            StageMapMgr.Instance.LeaveStageMap();
        }
    }

    private void OnLoadedVisualMap()
    {
        EnterLevel(c_MinCameraSize, c_MaxCameraSize, StageTileMgr.Instance);
        // X is the size to start with, Y the one to zoom to.
        PlaceCamera(m_DRStageList!.DefaultCameraPos, m_DRStageList.DefaultCameraScale.X);
        Log.Info($"视界内地图加载完成 = {Time}");
        CloseTransition(() => OpenMainForm(MapDef.MainForm, m_DRStageList.DefaultCameraScale.Y));
    }
}
