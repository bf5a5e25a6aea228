namespace Vantry.Game;

/// <summary>The testers' page for guides, tasks, journeys and buildings.</summary>
internal sealed class GMProgressPage : UINode
{
    private readonly InputField GuideInputField;
    private readonly InputField MainTaskMapTypeInputField;
    private readonly InputField MainTaskInputField;
    private readonly InputField TravelMapInputField;
    private readonly InputField TravelLevelInputField;
    private readonly InputField likabilityInputField;
    private readonly InputField m_BuildIdInputField;
    private readonly InputField m_BuildLevelInputField;
    private readonly Check GuideToggle = new(Texts.Get("UI/GM/NoGuides"));

    public GMProgressPage()
        : base("Progress")
    {
        Add(
            Ui.Column(
                    GMForm.Line(
                        Field(Texts.Get("UI/GM/Guide"), out GuideInputField),
                        GMForm.Button(Texts.Get("Common/Btn/Start"), GuideBtnOnClick)
                    ),
                    GMForm.Line(GuideToggle),
                    GMForm.Line(
                        Field(Texts.Get("UI/GM/Map"), out MainTaskMapTypeInputField),
                        Field(Texts.Get("Common/Task"), out MainTaskInputField),
                        GMForm.Button(Texts.Get("UI/GM/Jump"), MainTaskSkill)
                    ),
                    GMForm.Line(
                        Field(Texts.Get("UI/GM/Destination"), out TravelMapInputField),
                        GMForm.Button(Texts.Get("Common/Btn/Unlock"), TravelMapUnLock),
                        GMForm.Button(Texts.Get("UI/GM/Progress"), TravelMapProgress)
                    ),
                    GMForm.Line(
                        Field(Texts.Get("UI/GM/TravelLevel"), out TravelLevelInputField),
                        GMForm.Button(Texts.Get("UI/GM/Set"), TravelLevelProgress)
                    ),
                    GMForm.Line(
                        Field(Texts.Get("UI/ElfDetail/Favor/Level"), out likabilityInputField),
                        GMForm.Button(Texts.Get("UI/GM/Set"), likability).Named("Favor")
                    ),
                    GMForm.Line(
                        Field(Texts.Get("UI/GM/Building"), out m_BuildIdInputField),
                        Field(Texts.Get("UI/GM/Level"), out m_BuildLevelInputField),
                        GMForm.Button(Texts.Get("Common/Btn/Raise"), OnBtnBuildLevelUp)
                    ),
                    GMForm.Line(GMForm.Button(Texts.Get("UI/GM/MoneyIsIn"), PaymentManager.Instance.TestDelayPay))
                )
                .Stretched()
        );
        GuideToggle.Changed += static isOn => GuideManager.Instance.closeGuide = isOn;
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        GuideToggle.SetSilently(GuideManager.Instance.closeGuide);
    }

    private static InputField Field(string hint, out InputField field) => new InputField(hint).As(out field, hint).Flexible();

    private void GuideBtnOnClick()
    {
        if (GMForm.TryRead(GuideInputField, out int guide))
        {
            GameEntry.UIPopupMgr.AddPopup((GuideID)guide);
        }
        else
        {
            Log.Error("请输入正确引导ID");
        }
    }

    private void MainTaskSkill()
    {
        if (GMForm.TryRead(MainTaskMapTypeInputField, out int mapType) && GMForm.TryRead(MainTaskInputField, out int taskId))
        {
            GMManager.C_GM_JUMP_CHAPTER_TASK(mapType, taskId);
        }
    }

    private void TravelMapUnLock() => ChangeDestination(GMManager.UnlockDestination);

    private void TravelMapProgress() => ChangeDestination(GMManager.ProgressDestination);

    private void ChangeDestination(int type)
    {
        if (GMForm.TryRead(TravelMapInputField, out int destinationId))
        {
            GMManager.C_GM_UNLOCK_TRAVEL_DESTINATION(destinationId, type);
        }
    }

    private void TravelLevelProgress()
    {
        if (GMForm.TryRead(TravelLevelInputField, out int level))
        {
            GMManager.C_GM_SAVE_TRAVEL_LEVEL(level);
        }
    }

    private void likability()
    {
        if (GMForm.TryRead(likabilityInputField, out int level))
        {
            GMManager.C_GM_SAVE_FAVOR_LEVEL(level);
        }
    }

    private void OnBtnBuildLevelUp()
    {
        if (!GMForm.TryRead(m_BuildIdInputField, out int configId))
        {
            return;
        }

        if (BuildingMgr.Instance.GetBuildingInfo(configId) is not { } building)
        {
            TipsForm.ShowMessage(
                GameEntry.ConfigTable.Tables.DTItemDef.GetOrDefault(configId) is { } row
                    ? Texts.Get("Tips/GM/NoBuilding", row.Name)
                    : Texts.Get("Tips/GM/UnknownBuilding", configId)
            );
        }
        else if (GMForm.TryRead(m_BuildLevelInputField, out int level))
        {
            if (level <= building.Level)
            {
                TipsForm.ShowMessage(Texts.Get("Tips/GM/LevelTooLow"));
            }
            else if (level > building.BuildDef.MaxLevel)
            {
                TipsForm.ShowMessage(Texts.Get("Tips/GM/LevelTooHigh"));
            }
            else
            {
                GMManager.C_GM_UP_LEVEL_HOME_BUILD(building.ItemId, level);
            }
        }
    }
}
