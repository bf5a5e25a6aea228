namespace Vantry.Game;

/// <summary>The player is on an island, either the own one or a friend's.</summary>
public sealed class ProcedureMain : ProcedureMap
{
    private Vector2 m_EntryZoom;

    protected override void OnEnter(Fsm<ProcedureComponent> procedureOwner)
    {
        base.OnEnter(procedureOwner);
        EnterLevel(MapDef.PortraitScale.Y, MapDef.PortraitScale.X);
        Log.Info($"开始加载地图 = {Time}");
        m_EntryZoom = MapDef.DefaultPortraitScale;
        LockCamera(true);
        PlaceCamera(MapDef.DefaultCameraPos, m_EntryZoom.X);
        // Changes may have been lost with the connection.
        Scope.Subscribe<WebSocketConnectSuccessEventArgs>(static _ => MapMgr.Instance.ReloadMap());
        MapMgr.Instance.LoadMap(OnLoadedVisualMap, static () => Log.Info($"地图加载完成 = {Time}"));
    }

    // When the player visits a friend, the open forms stay for the way back.
    protected override void CloseForms()
    {
        if (!FriendManager.Instance.isFriendVisiting)
        {
            base.CloseForms();
        }
    }

    private void OnLoadedVisualMap()
    {
        // Memory of the loading phase is released now, because a longer frame isn't noticed behind the clouds.
        NativeMemory.FreeUnusedMemory();
        PlaceCamera(MapDef.DefaultCameraPos, m_EntryZoom.X);
        Log.Info($"视界内地图加载完成 = {Time}");
        if (!MapMgr.Instance.isFriendMap)
        {
            FriendManager.Instance.OnCameHome();
        }

        if (!GameEntry.UI.HasUIForm(UIFormId.ChangeTransitionForm) || !TryTellOpeningStory())
        {
            CloseTransition(OpenMainForm);
        }
    }

    // Continues the opening story where the player has left it. It is skipped if guides are switched off.
    private bool TryTellOpeningStory()
    {
        int next = UserDataManager.Instance.GetVideoPlayback();
        return !GuideManager.Instance.closeGuide
            && PlotStoryManager.GetPlotStoryDic(Story.Opening) is [var first, ..]
            && next < first.AnimaCount
            && GameEntry.UI.OpenUIForm(
                UIFormId.PlotStoryForm,
                new PlotStoryParams(PlotStoryMode.WithFigure, Story.Opening)
                {
                    AnimIndex = next,
                    OnPlayAnimComplete = () =>
                    {
                        // The music of the map, which goes on when the story is over.
                        UGuiForm.PlayMusic(GameEntry.ConfigTable.Tables.DTUIForm.GetByAssetName($"{MapDef.MainForm}")!.Music);
                        CloseTransition(static () => GameEntry.InputManager.PlotStoryInputLock = true);
                    },
                    // The clouds may still be closed, if no picture of the story was played.
                    OnCloseComplete = () => CloseTransition(OpenMainForm),
                }
            ) != null;
    }

    private void OpenMainForm()
    {
        if (MapMgr.Instance.isFriendMap)
        {
            OpenMainForm(UIFormId.FriendMapForm, m_EntryZoom.Y, FriendManager.Instance.FriendUserData);
        }
        else
        {
            OpenMainForm(MapDef.MainForm, m_EntryZoom.Y);
        }
    }
}
